export { CustomerScreen as default } from '@/shell/placeholder-screen';
