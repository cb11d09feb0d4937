export { NewSupportTicketScreen as default } from '@/shell/placeholder-screen';
