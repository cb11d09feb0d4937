export { WarehouseScreen as default } from '@/features/stock/warehouses/warehouse-screen';
