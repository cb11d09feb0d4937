export { VehiclesScreen as default } from '@/features/stock/vehicles/vehicles-screen';
