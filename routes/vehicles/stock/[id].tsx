export { VanStockScreen as default } from '@/features/stock/van-stock/van-stock-screen';
