export { DashboardScreen as default } from '@/features/planning/dashboard-screen';
