export { JobPhotoScreen as default } from '@/shell/placeholder-screen';
