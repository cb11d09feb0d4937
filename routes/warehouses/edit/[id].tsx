export { WarehouseFormScreen as default } from '@/features/stock/warehouses/warehouse-form-screen';
