export { CustomerMessagesScreen as default } from '@/shell/placeholder-screen';
