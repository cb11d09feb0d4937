export { PurchaseOrderScreen as default } from '@/shell/placeholder-screen';
