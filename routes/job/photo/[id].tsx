export { JobPhotoScreen as default } from '@/features/jobs/photos/photo-screen';
