export { NotificationSettingsScreen as default } from '@/shell/placeholder-screen';
