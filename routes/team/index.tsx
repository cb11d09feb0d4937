export { TeamScreen as default } from '@/shell/placeholder-screen';
