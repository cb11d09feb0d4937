export { CustomiseDashboardScreen as default } from '@/features/dashboard/customise-screen';
