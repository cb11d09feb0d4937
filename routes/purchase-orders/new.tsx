export { NewPurchaseOrderScreen as default } from '@/features/stock/purchasing/new-order-screen';
