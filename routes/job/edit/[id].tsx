export { EditJobScreen as default } from '@/shell/placeholder-screen';
