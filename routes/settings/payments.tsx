export { PaymentsSettingsScreen as default } from '@/features/settings/payments-settings-screen';
