export { NotificationsScreen as default } from '@/shell/placeholder-screen';
