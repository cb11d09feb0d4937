export { MaintenancePlanFormScreen as default } from '@/shell/placeholder-screen';
