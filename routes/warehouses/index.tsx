export { WarehousesScreen as default } from '@/shell/placeholder-screen';
