export { SubcontractorFormScreen as default } from '@/shell/placeholder-screen';
