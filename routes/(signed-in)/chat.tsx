export { ChatScreen as default } from '@/shell/placeholder-screen';
