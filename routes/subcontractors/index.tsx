export { SubcontractorsScreen as default } from '@/shell/placeholder-screen';
