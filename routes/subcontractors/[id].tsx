export { SubcontractorScreen as default } from '@/features/business/subcontractors/subcontractor-screen';
