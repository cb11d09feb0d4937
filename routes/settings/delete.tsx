export { DeleteAccountScreen as default } from '@/features/team/settings/delete-account-screen';
