import Ionicons from '@expo/vector-icons/Ionicons';
import type { ComponentProps } from 'react';

export type IconName = ComponentProps<typeof Ionicons>['name'];

export interface IconProps {
  name: IconName;
  size: number;
  color: string;
}

/** Called as the script loads: the first screen has icons, and each that comes before the font is drawn twice. */
export const loadIcons = (): void => void Ionicons.loadFont().catch(() => undefined);

/** Decoration only: the control that shows it carries the words. It keeps its size when text grows. */
export function Icon(props: IconProps) {
  return <Ionicons {...props} aria-hidden importantForAccessibility="no" />;
}
