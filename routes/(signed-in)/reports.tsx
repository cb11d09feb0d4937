export { ReportsScreen as default } from '@/features/business/reports/reports-screen';
