export { InvoicesScreen as default } from '@/shell/placeholder-screen';
