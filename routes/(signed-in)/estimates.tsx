export { EstimatesScreen as default } from '@/features/sales/money/money-screens';
