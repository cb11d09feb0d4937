import type { ReactNode } from 'react';
import { View } from 'react-native';
import { touch } from '@/ui';

/** Two buttons that share a line. */
export const ButtonPair = ({ children }: { children: ReactNode }) => (
  <View style={{ flexDirection: 'row', gap: touch.gap }}>{children}</View>
);
