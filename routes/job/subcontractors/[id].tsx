export { JobSubcontractorsScreen as default } from '@/features/jobs/subcontractors/subcontractors-screen';
