export { CatalogueItemScreen as default } from '@/features/stock/catalogue/catalogue-item-screen';
