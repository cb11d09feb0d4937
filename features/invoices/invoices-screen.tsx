import { DocumentList } from '@/features/sales/documents/document-list';
import { PermittedScreen } from '@/ui';

export const InvoicesScreen = () => (
  <PermittedScreen permission="invoices:read">
    <DocumentList kind="invoice" />
  </PermittedScreen>
);
