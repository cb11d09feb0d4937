export { EstimateTemplatesScreen as default } from '@/features/sales/estimates/templates-screen';
