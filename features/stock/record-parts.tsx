import type { ComponentProps } from 'react';
import { Text } from 'react-native';
import type { Read } from '@/data/read-problem';
import { useT } from '@/data/translation';
import {
  Card,
  type Palette,
  ReadPage,
  RefreshControl,
  Screen,
  type,
  useFieldReveal,
  usePullToRefresh,
} from '@/ui';

interface RecordPageProps<Data> extends ComponentProps<typeof ReadPage<Data>> {
  read: Read<Data> & { isRefetching: boolean };
}

/** A record's page: its cards below each other, read again on a pull. */
export function RecordPage<Data>({ children, ...page }: RecordPageProps<Data>) {
  const { palette, read } = page;
  const pull = usePullToRefresh(read);
  const scrolling = useFieldReveal();
  return (
    <ReadPage {...page}>
      {(record) => (
        <Screen
          scroll
          palette={palette}
          refreshControl={<RefreshControl palette={palette} {...pull} />}
          {...scrolling}
        >
          {children(record)}
        </Screen>
      )}
    </ReadPage>
  );
}

/** Absent while there are none. */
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
