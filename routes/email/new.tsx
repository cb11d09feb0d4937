export { ComposeScreen as default } from '@/shell/placeholder-screen';
