export { NewCustomerScreen as default } from '@/features/sales/new-customer-screen';
