export { NewJobScreen as default } from '@/features/jobs/new-job-screen';
