export { PaymentsSettingsScreen as default } from '@/features/team/settings/payments-settings-screen';
