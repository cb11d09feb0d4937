export {
  clearOutbox,
  discardItem,
  holdOutbox,
  isInOutbox,
  keepsFile,
  outboxNeedsSignIn,
  resumeOutbox,
  retryItem,
  setOutboxInvalidator,
  setOutboxOwner,
} from './controls';
export { drainNow, drainOutbox } from './drain';
export {
  type AnswerPatch,
  isWaiting,
  type OperationKind,
  type OperationPayloads,
  type OutboxItem,
  type OutboxStatus,
} from './item';
export { FileGone, ListGone, NothingMatched } from './operation-errors';
export { performOrQueue, type Write } from './perform-or-queue';
export { refusedWrite } from './refusals';
export { canBeSentLater, isOffline } from './retry-rules';
export {
  countLeftBy,
  loadOutbox,
  type OutboxOwner,
  outboxSnapshot,
  ownerFields,
  refreshAfterWrite,
  stayOfOwner,
  subscribeToOutbox,
} from './store';
export { countUnsentWrites, useRefused, useSentLate, useUnsentWrites } from './unsent-writes';
