export { CatalogueItemScreen as default } from '@/shell/placeholder-screen';
