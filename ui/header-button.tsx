import { type Href, useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import type { IconName } from '@/platform/icon';
import { IconButton } from './icon-button';
import { usePalette } from './theme/theme-choice';

interface HeaderButtonProps {
  icon: IconName;
  label: string;
  /** The screen that it opens. */
  href: Href;
  color: string;
  children?: ReactNode;
}

/** A button in a page's header. */
export function HeaderButton({ icon, label, href, color, children }: HeaderButtonProps) {
  const palette = usePalette();
  const router = useRouter();
  return (
    <IconButton
      palette={palette}
      icon={icon}
      label={label}
      color={color}
      onPress={() => router.navigate(href)}
    >
      {children}
    </IconButton>
  );
}
