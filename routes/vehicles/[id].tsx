export { VehicleScreen as default } from '@/shell/placeholder-screen';
