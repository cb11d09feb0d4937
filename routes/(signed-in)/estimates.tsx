export { EstimatesScreen as default } from '@/shell/placeholder-screen';
