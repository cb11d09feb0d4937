export { AgreementScreen as default } from '@/features/sales/plans/agreement-screen';
