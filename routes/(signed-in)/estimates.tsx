export { EstimatesScreen as default } from '@/features/sales/estimates/estimates-screen';
