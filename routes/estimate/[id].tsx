export { EstimateScreen as default } from '@/shell/placeholder-screen';
