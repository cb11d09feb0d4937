export { ChatRoomScreen as default } from '@/shell/placeholder-screen';
