export { NewCustomerScreen as default } from '@/shell/placeholder-screen';
