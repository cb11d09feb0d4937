export { EnrolScreen as default } from '@/shell/placeholder-screen';
