export { NewEquipmentScreen as default } from '@/shell/placeholder-screen';
