export { ActivityScreen as default } from '@/features/business/activity-screen';
