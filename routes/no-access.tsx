export { NoAccessScreen as default } from '@/shell/no-access-screen';
