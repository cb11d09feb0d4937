export { VehicleFormScreen as default } from '@/shell/placeholder-screen';
