import { type EdgeInsets, useSafeAreaInsets } from 'react-native-safe-area-context';

/** What the status bar, the camera's notch and the system's buttons cover of each edge. */
export const useEdgeInsets = (): EdgeInsets => useSafeAreaInsets();
