export { CatalogueScreen as default } from '@/shell/placeholder-screen';
