export { SupportTicketScreen as default } from '@/features/messaging/support/ticket-screen';
