export { NewEquipmentScreen as default } from '@/features/stock/equipment/new-equipment-screen';
