export { VehicleFormScreen as default } from '@/features/stock/vehicles/vehicle-form-screen';
