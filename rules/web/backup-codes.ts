import { type KeyedMessage, message } from '@/i18n';

export const BACKUP_CODE_LENGTH = 10;
export const BACKUP_CODE_COUNT = 10;

/** Without the look-alikes I, L, O, 0 and 1. */
const ALPHABET = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789';

export function backupCodeAlphabet(): string {
  return ALPHABET;
}

/** A typed code as it is compared: capitals, without dashes and blanks. */
export function normaliseBackupCode(text: string): string {
  return Array.from(text.toUpperCase())
    .filter((character) => ALPHABET.includes(character))
    .join('');
}

export function isBackupCodeShape(text: string): boolean {
  return normaliseBackupCode(text).length === BACKUP_CODE_LENGTH;
}

/** "ABCDE-FGHJK"; what is no whole code stays in one piece. */
export function formatBackupCode(text: string): string {
  const code = normaliseBackupCode(text);
  const half = BACKUP_CODE_LENGTH / 2;
  return isBackupCodeShape(code) ? `${code.slice(0, half)}-${code.slice(half)}` : code;
}

export function backupCodesWarning(count: number): KeyedMessage | null {
  if (count <= 0) return message('errors.backupCodes.none');
  if (count === 1) return message('errors.backupCodes.fewLeftOne', { count });
  return count <= 3 ? message('errors.backupCodes.fewLeftMany', { count }) : null;
}
