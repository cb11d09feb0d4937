export { EditTeamMemberScreen as default } from '@/features/team/edit-member-screen';
