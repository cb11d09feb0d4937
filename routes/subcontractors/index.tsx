export { SubcontractorsScreen as default } from '@/features/business/subcontractors/subcontractors-screen';
