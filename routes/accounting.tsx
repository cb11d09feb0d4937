export { AccountingScreen as default } from '@/shell/placeholder-screen';
