export { NewEstimateScreen as default } from '@/features/sales/estimates/new-estimate-screen';
