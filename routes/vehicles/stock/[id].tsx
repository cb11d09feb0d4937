export { VanStockScreen as default } from '@/shell/placeholder-screen';
