export { PurchaseOrderScreen as default } from '@/features/stock/purchasing/purchase-order-screen';
