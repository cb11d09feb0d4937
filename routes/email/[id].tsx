export { EmailMessageScreen as default } from '@/features/messaging/mail/message-screen';
