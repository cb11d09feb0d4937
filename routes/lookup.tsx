export { LookupScreen as default } from '@/shell/lookup-screen';
