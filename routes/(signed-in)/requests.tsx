export { RequestsScreen as default } from '@/shell/placeholder-screen';
