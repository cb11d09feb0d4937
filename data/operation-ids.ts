import { randomId } from '@/platform/random-id';

/** Names one write for good: in the outbox, in every request that sends it, and as the row it makes. */
export const newOperationId = (): string => randomId();

/** Whether the backend takes the text as the id of a row. */
export const isRowId = (text: string): boolean => /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i.test(text);
