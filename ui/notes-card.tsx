import { Text } from 'react-native';
import { useT } from '@/data/translation';
import { Card } from './card';
import { type Palette, type } from './theme/theme';

/** What was noted on a record; absent while there is nothing. */
export function NotesCard({ palette, notes }: { palette: Palette; notes: string | null }) {
  const t = useT();
  if (!notes?.trim()) return null;
  return (
    <Card palette={palette} title={t('common.notes')}>
      <Text selectable style={[type.body, { color: palette.foreground }]}>
        {notes}
      </Text>
    </Card>
  );
}
