export { CustomerMessagesScreen as default } from '@/features/messaging/customer/customer-messages-screen';
