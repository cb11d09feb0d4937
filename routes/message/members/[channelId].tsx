export { ChannelMembersScreen as default } from '@/features/messaging/chat/channel-members-screen';
