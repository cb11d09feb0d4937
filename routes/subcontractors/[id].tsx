export { SubcontractorScreen as default } from '@/shell/placeholder-screen';
