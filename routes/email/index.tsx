export { EmailScreen as default } from '@/features/messaging/mail/mailbox-screen';
