export { AppearanceScreen as default } from '@/shell/placeholder-screen';
