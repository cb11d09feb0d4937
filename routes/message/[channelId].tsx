export { ChatRoomScreen as default } from '@/features/messaging/chat/chat-room-screen';
