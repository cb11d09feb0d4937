export { ChatScreen as default } from '@/features/messaging/chat/chat-screen';
