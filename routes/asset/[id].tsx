export { EquipmentScreen as default } from '@/shell/placeholder-screen';
