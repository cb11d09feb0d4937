export { useUnreadChatCount } from './chat/conversations';
export { useMailCounts } from './mail/mailbox';
export { useUnreadNotificationCount } from './notifications/notifications';
export { useUnreadSupportCount } from './support/support-threads';
