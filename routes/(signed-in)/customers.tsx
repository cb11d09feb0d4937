export { CustomersScreen as default } from '@/shell/placeholder-screen';
