export { drainNow, drainOutbox } from './drain';
export {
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
  outboxNeedsSignIn,
  resumeOutbox,
  retryItem,
  setOutboxInvalidator,
  setOutboxOwner,
} from './queue';
export { isOffline } from './retry-rules';
export {
  loadOutbox,
  type OutboxOwner,
  outboxSnapshot,
  pendingCount,
  stalledCount,
  subscribeToOutbox,
  unsentCount,
} from './store';
