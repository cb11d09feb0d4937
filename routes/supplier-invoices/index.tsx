export { SupplierInvoicesScreen as default } from '@/features/stock/supplier-invoices/supplier-invoices-screen';
