export { RequestsScreen as default } from '@/features/dispatch/requests-screen';
