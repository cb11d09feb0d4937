export { EstimateTemplateFormScreen as default } from '@/shell/placeholder-screen';
