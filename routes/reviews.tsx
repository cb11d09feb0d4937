export { ReviewsScreen as default } from '@/features/business/reviews-screen';
