export { useMailCounts } from './mail/mailbox';
export { useUnreadNotificationCount } from './notifications/notifications';
export { useUnreadSupportCount } from './support/support-threads';

/** Nothing can arrive yet: no chat. */
export const useUnreadChatCount = () => 0;
