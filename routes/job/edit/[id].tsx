export { EditJobScreen as default } from '@/features/jobs/booking/edit-job-screen';
