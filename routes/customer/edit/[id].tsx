export { EditCustomerScreen as default } from '@/shell/placeholder-screen';
