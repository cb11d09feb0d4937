export { NewInvoiceScreen as default } from '@/features/invoices/new-invoice-screen';
