export { InvoiceScreen as default } from '@/shell/placeholder-screen';
