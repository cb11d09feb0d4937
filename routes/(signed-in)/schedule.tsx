export { ScheduleScreen as default } from '@/features/dispatch/schedule-screen';
