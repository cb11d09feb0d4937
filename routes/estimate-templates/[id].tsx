export { EstimateTemplateFormScreen as default } from '@/features/sales/estimates/template-screen';
