export { ReplyScreen as default } from '@/features/messaging/mail/reply-screen';
