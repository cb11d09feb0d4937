export { SettingsScreen as default } from '@/features/team/settings/settings-screen';
