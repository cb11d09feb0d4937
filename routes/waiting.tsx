export { WaitingScreen as default } from '@/shell/waiting-screen';
