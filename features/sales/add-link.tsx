import { type Href, useRouter } from 'expo-router';
import { useT } from '@/data/translation';
import { CardLink, type Palette } from '@/ui';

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
    <CardLink
      palette={palette}
      text={t('chat.members.add')}
      label={label}
      onPress={() => router.navigate(href)}
    />
  );
}
