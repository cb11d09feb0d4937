export { NewPropertyScreen as default } from '@/features/sales/property-screens';
