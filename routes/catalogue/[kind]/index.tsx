export { CatalogueScreen as default } from '@/features/stock/catalogue/catalogue-screen';
