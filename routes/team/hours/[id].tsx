export { WorkingHoursScreen as default } from '@/shell/placeholder-screen';
