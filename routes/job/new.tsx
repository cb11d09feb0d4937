export { NewJobScreen as default } from '@/features/jobs/booking/new-job-screen';
