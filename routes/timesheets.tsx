export { TimesheetsScreen as default } from '@/features/planning/timesheets/timesheets-screen';
