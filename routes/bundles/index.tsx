export { BundlesScreen as default } from '@/shell/placeholder-screen';
