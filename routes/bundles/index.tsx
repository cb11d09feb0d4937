export { BundlesScreen as default } from '@/features/stock/bundles/bundles-screen';
