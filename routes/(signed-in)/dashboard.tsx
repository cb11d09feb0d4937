export { DashboardScreen as default } from '@/shell/placeholder-screen';
