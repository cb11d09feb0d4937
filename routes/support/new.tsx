export { NewSupportTicketScreen as default } from '@/features/messaging/support/new-ticket-screen';
