export { ChannelMembersScreen as default } from '@/shell/placeholder-screen';
