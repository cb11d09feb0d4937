export { EditPropertyScreen as default } from '@/shell/placeholder-screen';
