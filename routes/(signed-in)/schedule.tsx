export { ScheduleScreen as default } from '@/shell/placeholder-screen';
