export { WarehouseScreen as default } from '@/features/stock/locations/warehouse-screen';
