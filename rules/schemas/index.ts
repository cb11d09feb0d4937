export * from './admin-dashboard-layout';
export * from './dashboard-layout';
export * from './dispatch-layout';
export * from './form-errors';
export * from './job';
export * from './tab-bar';
export {
  MAX_DOCUMENT_BYTES,
  MAX_IMAGE_BYTES,
  MAX_MEDIA_BYTES,
  type UploadCheck,
  validateDocumentUpload,
  validateImageUpload,
  validateMediaUpload,
} from './uploads';
