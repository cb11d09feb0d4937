export { PaymentsSettingsScreen as default } from '@/shell/placeholder-screen';
