export { CustomiseTabsScreen as default } from '@/shell/customise-tabs-screen';
