export { EditEquipmentScreen as default } from '@/shell/placeholder-screen';
