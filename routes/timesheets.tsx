export { TimesheetsScreen as default } from '@/shell/placeholder-screen';
