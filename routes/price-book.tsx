export { PriceBookScreen as default } from '@/features/stock/price-book/price-book-screen';
