export { SupplierInvoiceScreen as default } from '@/features/stock/supplier-invoices/supplier-invoice-screen';
