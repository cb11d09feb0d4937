export { InviteTeamMemberScreen as default } from '@/features/team/invite-screen';
