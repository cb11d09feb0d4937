export { EstimateScreen as default } from '@/features/sales/estimates/estimate-screen';
