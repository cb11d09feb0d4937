export { BundleFormScreen as default } from '@/features/stock/bundles/bundle-form-screen';
