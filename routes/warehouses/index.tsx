export { WarehousesScreen as default } from '@/features/stock/warehouses/warehouses-screen';
