export { JobSubcontractorsScreen as default } from '@/shell/placeholder-screen';
