/** Nothing can arrive yet: no chat, no notification, no mail and no answer from support. */
export const useUnreadChatCount = () => 0;
export const useUnreadNotificationCount = () => 0;
export const useMailCounts = (): { data?: { unread: number } } => ({});
export const useUnreadSupportCount = () => 0;
