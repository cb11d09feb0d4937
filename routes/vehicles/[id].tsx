export { VehicleScreen as default } from '@/features/stock/vehicles/vehicle-screen';
