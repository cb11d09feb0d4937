export { ReplyScreen as default } from '@/shell/placeholder-screen';
