export { SupportTicketScreen as default } from '@/shell/placeholder-screen';
