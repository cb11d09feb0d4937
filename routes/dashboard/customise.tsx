export { CustomiseDashboardScreen as default } from '@/shell/placeholder-screen';
