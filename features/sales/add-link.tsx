import { type Href, useRouter } from 'expo-router';
import { Pressable, Text } from 'react-native';
import { useT } from '@/data/translation';
import { type Palette, spacing, tintOn, touch, type } from '@/ui';

interface AddLinkProps {
  palette: Palette;
  /** What it adds, for the screen reader. */
  label: string;
  /** The form that it opens. */
  href: Href;
}

/** The word "Add" at the end of a card's heading. */
export function AddLink({ palette, label, href }: AddLinkProps) {
  const t = useT();
  const router = useRouter();
  return (
    <Pressable
      role="button"
      aria-label={label}
      onPress={() => router.navigate(href)}
      style={({ pressed }) => ({
        minWidth: touch.min,
        minHeight: touch.min,
        // Reaches into the card's edge, so that the heading's line stays as low as without it.
        marginVertical: -spacing.lg,
        marginRight: -spacing.md,
        paddingHorizontal: spacing.md,
        justifyContent: 'center',
        opacity: pressed ? 0.6 : 1,
      })}
    >
      <Text style={[type.label, { color: tintOn(palette, palette.primary) }]}>{t('chat.members.add')}</Text>
    </Pressable>
  );
}
