export { ShiftFormScreen as default } from '@/shell/placeholder-screen';
