export { TeamMemberScreen as default } from '@/features/team/member-screen';
