export { NewPropertyScreen as default } from '@/shell/placeholder-screen';
