import type { IconName } from '@/platform/icon';
import { canPlay } from '@/platform/sound';

type MediaKind = 'image' | 'audio' | 'video' | 'other';

export const mediaKind = (contentType: string | null): MediaKind =>
  (['image', 'audio', 'video'] as const).find((kind) => contentType?.startsWith(`${kind}/`)) ?? 'other';

/** Whether the app shows such a file itself. */
export const opensInApp = (contentType: string | null): boolean => {
  const kind = mediaKind(contentType);
  return kind === 'audio' ? canPlay() : kind !== 'other';
};

const ICONS: Record<MediaKind, IconName> = {
  image: 'image-outline',
  audio: 'mic-outline',
  video: 'videocam-outline',
  other: 'document-outline',
};

export const mediaIcon = (contentType: string | null): IconName =>
  contentType === 'application/pdf' ? 'document-text-outline' : ICONS[mediaKind(contentType)];
