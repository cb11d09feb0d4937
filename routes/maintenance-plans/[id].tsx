export { MaintenancePlanFormScreen as default } from '@/features/sales/plans/plan-screen';
