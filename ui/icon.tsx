import { PixelRatio } from 'react-native';
import type { IconProps as PlainIconProps } from '@/platform/icon';
import { Icon as PlainIcon } from '@/platform/icon';

interface IconProps extends PlainIconProps {
  /** Keeps its size where there is no room to grow. */
  fixed?: boolean;
}

/** Grows with the words beside it, up to half as large again. */
export function Icon({ size, fixed = false, ...icon }: IconProps) {
  const scale = fixed ? 1 : Math.min(1.5, Math.max(1, PixelRatio.getFontScale()));
  return <PlainIcon {...icon} size={Math.round(size * scale)} />;
}
