import { type Href, Stack } from 'expo-router';
import { HeaderButton } from './header-button';
import { usePalette } from './theme/theme-choice';

interface RecordHeaderProps {
  title: string;
  /** The form that changes the record, for those who may. */
  edit?: { label: string; href: Href } | false | null;
}

/** What stands above a record's page: its name, and the way to its form. */
export function RecordHeader({ title, edit }: RecordHeaderProps) {
  const palette = usePalette();
  return (
    <Stack.Screen
      options={{
        headerShown: true,
        title,
        headerRight: () =>
          edit && <HeaderButton icon="create-outline" {...edit} color={palette.foreground} />,
      }}
    />
  );
}
