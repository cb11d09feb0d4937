export { EmailMessageScreen as default } from '@/shell/placeholder-screen';
