export { SupplierInvoiceScreen as default } from '@/shell/placeholder-screen';
