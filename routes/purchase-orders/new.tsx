export { NewPurchaseOrderScreen as default } from '@/shell/placeholder-screen';
