import type { ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';

/** Inside it `useEdgeInsets` tells what the system covers of this one view, wherever it stands just now. */
export function OwnEdges({ children }: { children: ReactNode }) {
  return <SafeAreaProvider style={{ flex: 0 }}>{children}</SafeAreaProvider>;
}
