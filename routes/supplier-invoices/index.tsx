export { SupplierInvoicesScreen as default } from '@/features/stock/supplier-bills/bills-screen';
