export { NewConversationScreen as default } from '@/features/messaging/chat/new-conversation-screen';
