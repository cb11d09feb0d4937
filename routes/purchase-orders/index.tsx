export { PurchaseOrdersScreen as default } from '@/shell/placeholder-screen';
