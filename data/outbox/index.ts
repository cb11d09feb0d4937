export { drainNow, drainOutbox } from './drain';
export {
  type AnswerPatch,
  isWaiting,
  type OperationKind,
  type OperationPayloads,
  type OutboxItem,
  type OutboxStatus,
} from './item';
export { FileGone, NothingMatched } from './operation-errors';
export { performOrQueue, type Write } from './perform-or-queue';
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
} from './queue';
export { refusedWrite } from './refusals';
export { canBeSentLater, failureText, isOffline } from './retry-rules';
export {
  loadOutbox,
  type OutboxOwner,
  outboxSnapshot,
  pendingCount,
  refreshAfterWrite,
  stalledCount,
  stayOfOwner,
  subscribeToOutbox,
  unsentCount,
  unsentOfMember,
} from './store';
export { countUnsent, useSentLate, useUnsent } from './unsent';
