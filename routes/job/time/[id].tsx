export { JobTimeScreen as default } from '@/features/jobs/time/job-time-screen';
