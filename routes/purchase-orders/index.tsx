export { PurchaseOrdersScreen as default } from '@/features/stock/purchasing/purchase-orders-screen';
