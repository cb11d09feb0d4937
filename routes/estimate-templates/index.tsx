export { EstimateTemplatesScreen as default } from '@/shell/placeholder-screen';
