import { expect, test } from 'vitest';
import { canEditEstimate, canEditInvoice } from './edits';

test.each([
  [
    { status: 'approved', signedAt: '2024-05-01', jobId: 'job-1' },
    { editable: false, reason: 'signed' },
  ],
  [
    { status: 'approved', jobId: 'job-1' },
    { editable: false, reason: 'converted' },
  ],
  [{ status: 'approved' }, { editable: false, reason: 'approved' }],
  [{ status: 'expired' }, { editable: true, nextStatus: 'draft' }],
  [{ status: 'sent' }, { editable: true, nextStatus: 'sent' }],
])('editing the estimate %j', (estimate, answer) => {
  expect(canEditEstimate(estimate)).toEqual(answer);
});

test.each([
  [
    { status: 'sent', amountPaid: 5 },
    { editable: false, reason: 'notDraft' },
  ],
  [
    { status: 'draft', amountPaid: 5, synced: true },
    { editable: false, reason: 'paid' },
  ],
  [
    { status: 'draft', synced: true },
    { editable: false, reason: 'synced' },
  ],
  [{ status: 'draft', amountPaid: null }, { editable: true }],
])('editing the invoice %j', (invoice, answer) => {
  expect(canEditInvoice(invoice)).toEqual(answer);
});
