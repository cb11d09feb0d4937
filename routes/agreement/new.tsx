export { EnrolScreen as default } from '@/features/sales/plans/enrol-screen';
