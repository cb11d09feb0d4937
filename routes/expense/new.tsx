export { NewExpenseScreen as default } from '@/features/business/expenses/new-expense-screen';
