export { WarehouseFormScreen as default } from '@/shell/placeholder-screen';
