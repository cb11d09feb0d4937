export interface EstimateState {
  status: string;
  signedAt?: string | null;
  depositPaidAt?: string | null;
  jobId?: string | null;
}

export type EstimateEdit =
  | { editable: true; nextStatus: string }
  | { editable: false; reason: 'signed' | 'depositPaid' | 'converted' | 'approved' };

export interface InvoiceState {
  status: string;
  amountPaid?: number | null;
  /** Sent to the business's accounts package. */
  synced?: boolean;
}

export type InvoiceEdit = { editable: true } | { editable: false; reason: 'notDraft' | 'paid' | 'synced' };

/** A declined or expired estimate that is edited becomes a draft again. */
export function nextEstimateStatusAfterEdit(status: string): string {
  return status === 'declined' || status === 'expired' ? 'draft' : status;
}

export function canEditEstimate(estimate: EstimateState): EstimateEdit {
  if (estimate.signedAt) return { editable: false, reason: 'signed' };
  if (estimate.depositPaidAt) return { editable: false, reason: 'depositPaid' };
  if (estimate.jobId) return { editable: false, reason: 'converted' };
  if (estimate.status === 'approved') return { editable: false, reason: 'approved' };
  return { editable: true, nextStatus: nextEstimateStatusAfterEdit(estimate.status) };
}

export function canEditInvoice(invoice: InvoiceState): InvoiceEdit {
  if (invoice.status !== 'draft') return { editable: false, reason: 'notDraft' };
  if ((invoice.amountPaid ?? 0) > 0) return { editable: false, reason: 'paid' };
  if (invoice.synced) return { editable: false, reason: 'synced' };
  return { editable: true };
}
