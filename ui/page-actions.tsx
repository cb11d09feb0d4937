import type { ReactNode } from 'react';
import { View } from 'react-native';
import { spacing } from './theme/theme';

/** What can be done with the whole record: the end of its page, the way out of it last. */
export const PageActions = ({ children }: { children: ReactNode }) => (
  <View style={{ gap: spacing.sm }}>{children}</View>
);
