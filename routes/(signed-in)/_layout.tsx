export { SignedInLayout as default } from '@/shell/signed-in-layout';
