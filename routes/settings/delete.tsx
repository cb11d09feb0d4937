export { DeleteAccountScreen as default } from '@/shell/placeholder-screen';
