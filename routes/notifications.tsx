export { NotificationsScreen as default } from '@/features/messaging/notifications/notifications-screen';
