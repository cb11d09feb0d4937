export { NewConversationScreen as default } from '@/shell/placeholder-screen';
