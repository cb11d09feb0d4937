export { JobSubcontractorsScreen as default } from '@/features/jobs/subcontractors-screen';
