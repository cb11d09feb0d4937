import { PermittedScreen } from '@/ui';
import { DocumentList } from '../documents/document-list';

export const EstimatesScreen = () => (
  <PermittedScreen permission="estimates:read">
    <DocumentList kind="estimate" />
  </PermittedScreen>
);
