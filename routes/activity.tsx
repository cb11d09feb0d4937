export { ActivityScreen as default } from '@/shell/placeholder-screen';
