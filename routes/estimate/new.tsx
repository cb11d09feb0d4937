export { NewEstimateScreen as default } from '@/shell/placeholder-screen';
