export { EmailScreen as default } from '@/shell/placeholder-screen';
