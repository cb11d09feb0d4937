export { DispatchScreen as default } from '@/shell/placeholder-screen';
