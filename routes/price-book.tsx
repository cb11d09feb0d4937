export { PriceBookScreen as default } from '@/shell/placeholder-screen';
