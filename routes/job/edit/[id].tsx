export { EditJobScreen as default } from '@/features/jobs/edit-job-screen';
