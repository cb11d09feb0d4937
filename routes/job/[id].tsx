export { JobDetailScreen as default } from '@/features/jobs/job-screen';
