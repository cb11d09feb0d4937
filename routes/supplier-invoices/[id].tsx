export { SupplierInvoiceScreen as default } from '@/features/stock/supplier-bills/bill-screen';
