export { JobMilestonesScreen as default } from '@/features/jobs/milestones/milestones-screen';
