export { InvoiceScreen as default } from '@/features/invoices/invoice-screen';
