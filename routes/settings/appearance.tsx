export { AppearanceScreen as default } from '@/features/team/settings/appearance-screen';
