export { AgreementScreen as default } from '@/shell/placeholder-screen';
