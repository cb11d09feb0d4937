export { VehiclesScreen as default } from '@/shell/placeholder-screen';
