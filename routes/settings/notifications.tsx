export { NotificationSettingsScreen as default } from '@/features/team/settings/notification-settings-screen';
