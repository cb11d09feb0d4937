export { EmailToJobScreen as default } from '@/shell/placeholder-screen';
