export { WarehousesScreen as default } from '@/features/stock/locations/warehouses-screen';
