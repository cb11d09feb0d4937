export { MaintenancePlansScreen as default } from '@/features/sales/plans/plans-screen';
