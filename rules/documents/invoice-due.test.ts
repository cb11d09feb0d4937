import { expect, test } from 'vitest';
import { invoiceDaysOverdue, invoiceDueAt, isInvoiceOverdue } from './invoice-due';

const issued = '2024-03-10T23:30:00Z';

test.each([
  [issued, 14, 'Europe/London', '2024-03-24T23:59:59.999Z'],
  [issued, 14, 'Europe/Berlin', '2024-03-25T22:59:59.999Z'],
  [issued, 2.9, 'Mars/Olympus', '2024-03-12T23:59:59.999Z'],
  [issued, -5, 'UTC', '2024-03-10T23:59:59.999Z'],
  [issued, '14', 'UTC', '2024-03-10T23:59:59.999Z'],
  [issued, 400, 'UTC', '2025-03-10T23:59:59.999Z'],
  ['soon', 14, 'UTC', null],
])('issued at %s with %j days in %s: due at %s', (issuedAt, days, zone, due) => {
  expect(invoiceDueAt(issuedAt, days, zone)).toBe(due);
});

const now = '2024-05-02T00:00:00.000Z';
test.each([
  ['sent', '2024-05-01T23:59:59.999Z', true, 0],
  ['partial', '2024-05-01T00:00:00.000Z', true, 1],
  ['sent', now, false, 0],
  ['paid', '2024-01-01T00:00:00.000Z', false, 0],
  ['sent', null, false, 0],
  ['overdue', null, true, 0],
  ['overdue', '2024-06-01T00:00:00.000Z', true, 0],
])('%s and due at %s: overdue %s by %i days', (status, dueAt, overdue, days) => {
  expect(isInvoiceOverdue({ status, dueAt, now })).toBe(overdue);
  expect(invoiceDaysOverdue({ status, dueAt, now })).toBe(days);
});
