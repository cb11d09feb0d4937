export { AccountingScreen as default } from '@/features/business/accounting/accounting-screen';
