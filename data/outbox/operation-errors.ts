import type { MessageKey } from '@/i18n';

/** Why an operation itself gave up; the message is for the log, the key for the member. */
class OperationError extends Error {
  constructor(
    message: string,
    readonly messageKey: MessageKey,
  ) {
    super(message);
  }
}

/** The record that the write would change is gone, or somebody has dealt with it already. */
export class NothingMatched extends OperationError {
  override name = 'NothingMatched';
}

/** The checklist or form is no longer on the job: what showed it goes with it. */
export class ListGone extends NothingMatched {}

/** The backend lets the member read the record, and silently leaves out their change of it. */
export class ChangeIgnored extends OperationError {
  override name = 'ChangeIgnored';
}
