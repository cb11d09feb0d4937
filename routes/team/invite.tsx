export { InviteTeamMemberScreen as default } from '@/shell/placeholder-screen';
