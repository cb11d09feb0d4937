export { EditCustomerScreen as default } from '@/features/sales/edit-customer-screen';
