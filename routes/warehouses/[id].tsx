export { WarehouseScreen as default } from '@/shell/placeholder-screen';
