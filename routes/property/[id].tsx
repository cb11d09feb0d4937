export { EditPropertyScreen as default } from '@/features/sales/property-screens';
