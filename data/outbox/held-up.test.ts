import { expect, test } from 'vitest';
import { afterSending } from './held-up';
import type { OperationKind, OperationPayloads, OutboxItem } from './item';

const write = <Kind extends OperationKind>(
  id: string,
  kind: Kind,
  payload: OperationPayloads[Kind],
  ownerUserId = 'tom',
): OutboxItem => ({
  id,
  kind,
  payload,
  ownerUserId,
  queuedAt: '2026-03-02T08:00:00.000Z',
  attempts: 1,
  nextAttemptAt: 0,
  status: 'needs-review',
});

const stage = (id: string, stageKey: string, jobId = 'boiler') => write(id, 'job-stage', { jobId, stageKey });
const pressure = (id: string, inputValue: string, itemId = 'pressure', owner = 'tom') =>
  write(id, 'checklist-item', { businessId: 'b', checklistId: 'c', itemId, patch: { inputValue } }, owner);
const signature = (id: string, role: 'customer' | 'technician') =>
  write(id, 'job-signature', { jobId: 'boiler', role, name: 'Grace', signatureData: id });
const note = (id: string) =>
  write(id, 'job-note', { jobId: 'boiler', businessId: 'b', authorId: 'tom', authorName: 'Tom', body: id });

test.each([
  [
    'a stage',
    [stage('travelling', 'travelling'), stage('other job', 'travelling', 'valve')],
    stage('now', 'on_site'),
  ],
  ['an answer', [pressure('19', '19'), pressure('other question', 'x', 'flow')], pressure('now', '20')],
  [
    'an answer, not a colleague’s',
    [pressure('19', '19'), pressure('Anna’s', '18', 'pressure', 'anna')],
    pressure('now', '20'),
  ],
  [
    'a signature',
    [signature('scrawl', 'customer'), signature('other role', 'technician')],
    signature('now', 'customer'),
  ],
])('%s that was held up is not sent over what the member has set since', (_what, [held, other], sent) => {
  const later = { ...held, id: 'later' } as OutboxItem;
  expect(afterSending([held, other, sent, later] as OutboxItem[], sent)).toEqual([other, later]);
});

test('notes that were held up stay', () => {
  expect(afterSending([note('first'), note('second')], note('second'))).toEqual([note('first')]);
});
