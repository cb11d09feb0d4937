export { SupplierInvoicesScreen as default } from '@/shell/placeholder-screen';
