export { EditTeamMemberScreen as default } from '@/shell/placeholder-screen';
