export { BundleFormScreen as default } from '@/shell/placeholder-screen';
