export { ShiftFormScreen as default } from '@/features/planning/timesheets/shift-form-screen';
