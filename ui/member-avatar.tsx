/*
 * Shows a member's picture in a circle, or the initials of the name on a plain disc of the same
 * size when there is no picture.
 */
import { Text, View } from 'react-native';
import { Picture } from '@/platform/picture';
import { type Palette, type } from './theme/theme';

/** The first letters of a name's first and last words. */
export function initials(name: string): string {
  // An empty name gives one empty word, which ends as an empty string rather than an error.
  const words = name.trim().split(/\s+/);
  // "one two three" becomes "OT", while a single word gives a single letter.
  const ends = words.length > 1 ? [words[0], words.at(-1)] : words;
  // Spreading splits by code point, so a character made of two UTF-16 units isn't cut in half.
  return ends
    .map((word) => [...(word ?? '')][0] ?? '')
    .join('')
    .toUpperCase();
}

interface MemberAvatarProps {
  palette: Palette;
  fullName: string;
  avatarUrl?: string | null;
  size?: number;
}

export function MemberAvatar({ palette, fullName, avatarUrl, size = 40 }: MemberAvatarProps) {
  const circle = { width: size, height: size, borderRadius: size / 2 };
  // An empty address counts as none. The cache key drops the query, so it stays the same when only
  // the query changes.
  if (avatarUrl) {
    return (
      <Picture
        uri={avatarUrl}
        cacheKey={avatarUrl.replace(/\?.*/, '')}
        label={fullName}
        style={[circle, { borderWidth: 1, borderColor: palette.border }]}
      />
    );
  }
  return (
    <View
      style={[circle, { alignItems: 'center', justifyContent: 'center', backgroundColor: palette.muted }]}
    >
      <Text
        allowFontScaling={false}
        style={[type.label, { fontSize: Math.round(size * 0.36), color: palette.foreground }]}
      >
        {initials(fullName)}
      </Text>
    </View>
  );
}
