export { InvoicesScreen as default } from '@/features/sales/money/money-screens';
