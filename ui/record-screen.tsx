import { useLocalSearchParams } from 'expo-router';
import type { ComponentProps, ComponentType } from 'react';
import { PermittedScreen } from './permitted-screen';

interface RecordScreenProps extends Omit<ComponentProps<typeof PermittedScreen>, 'children' | 'isOwn'> {
  /** Reads and shows the record. */
  page: ComponentType<{ id: string }>;
}

/** A `PermittedScreen` for the record whose id its address names; nothing of one record's page passes to the next. */
export function RecordScreen({ page: Page, ...screen }: RecordScreenProps) {
  const { id } = useLocalSearchParams<{ id: string }>();
  return (
    <PermittedScreen {...screen}>
      <Page key={id} id={id} />
    </PermittedScreen>
  );
}
