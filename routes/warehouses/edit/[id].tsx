export { WarehouseFormScreen as default } from '@/features/stock/locations/warehouse-form-screen';
