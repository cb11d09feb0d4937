import { expect, test } from 'vitest';
import type { Read } from './read-problem';
import { readTogether } from './read-together';

const read: Read<unknown> = {
  data: null,
  isPending: false,
  isError: false,
  isFetchedAfterMount: true,
  error: null,
  fetchStatus: 'idle',
  refetch: async () => ({ data: null }),
};
const late: Read<unknown> = { ...read, data: undefined, isPending: true };
const failed: Read<unknown> = { ...read, data: undefined, isError: true, error: new Error('No answer') };

test.each([
  ['each has answered, one without a record', [read, read], true],
  ['one is on its way', [read, late], undefined],
  ['one has failed', [read, failed], undefined],
  ['one could not be refreshed', [read, { ...failed, data: 'old' }], true],
])('what needs several reads, while %s', (_, reads, data) => {
  expect(readTogether(reads).data).toBe(data);
});
