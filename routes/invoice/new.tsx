export { NewInvoiceScreen as default } from '@/shell/placeholder-screen';
