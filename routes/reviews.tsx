export { ReviewsScreen as default } from '@/shell/placeholder-screen';
