export { EquipmentScreen as default } from '@/features/stock/equipment/equipment-screen';
