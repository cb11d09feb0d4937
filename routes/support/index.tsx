export { SupportScreen as default } from '@/shell/placeholder-screen';
