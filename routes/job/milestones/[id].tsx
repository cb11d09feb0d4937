export { JobMilestonesScreen as default } from '@/shell/placeholder-screen';
