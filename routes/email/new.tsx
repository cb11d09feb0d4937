export { ComposeScreen as default } from '@/features/messaging/mail/compose-screen';
