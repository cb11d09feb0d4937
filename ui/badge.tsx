import { Tag } from './tag';
import type { Palette } from './theme/theme';

const toneTokens = {
  neutral: 'mutedForeground',
  success: 'success',
  warning: 'warning',
  danger: 'destructive',
} as const;

export type BadgeTone = keyof typeof toneTokens;

interface BadgeProps {
  palette: Palette;
  label: string;
  tone?: BadgeTone;
  /** Has the page's width to itself, so that long words are not cut. */
  wide?: boolean;
}

/** How something stands, in one of the app's own colours. */
export const Badge = ({ tone = 'neutral', ...tag }: BadgeProps) => (
  <Tag {...tag} color={tag.palette[toneTokens[tone]]} />
);
