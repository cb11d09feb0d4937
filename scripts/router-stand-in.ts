/**
 * Stands in for the router in unit tests and in the gallery, which show parts of the app without its routes:
 * every part is in front, and nothing leads away from it.
 */
const router = { navigate() {}, push() {}, replace() {}, back() {}, canGoBack: () => false };

export const useRouter = () => router;
export const useIsFocused = () => true;
export const usePathname = () => '/';
export const useLocalSearchParams = () => ({});
export const Stack = { Screen: () => null };
