export { TeamMemberScreen as default } from '@/shell/placeholder-screen';
