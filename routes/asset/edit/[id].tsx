export { EditEquipmentScreen as default } from '@/features/stock/equipment/edit-equipment-screen';
