export { SubcontractorFormScreen as default } from '@/features/business/subcontractors/subcontractor-form-screen';
