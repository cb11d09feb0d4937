export { ProfileSettingsScreen as default } from '@/shell/placeholder-screen';
