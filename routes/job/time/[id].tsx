export { JobTimeScreen as default } from '@/shell/placeholder-screen';
