export { ProfileSettingsScreen as default } from '@/features/team/settings/profile-settings-screen';
