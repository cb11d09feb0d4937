export { NewExpenseScreen as default } from '@/shell/placeholder-screen';
