export { CustomerScreen as default } from '@/features/sales/customer-screen';
