export { SupportScreen as default } from '@/features/messaging/support/support-screen';
