export { WorkingHoursScreen as default } from '@/features/team/working-hours-screen';
