export { MaintenancePlansScreen as default } from '@/shell/placeholder-screen';
