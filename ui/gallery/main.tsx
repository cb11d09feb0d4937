import { createRoot } from 'react-dom/client';
import { View } from 'react-native';
import { setSecret } from '@/platform/secure-store';
import { StatusBar } from '@/platform/status-bar';
import { Button, type Palette, spacing, ThemeProvider, ToastProvider, usePalette } from '@/ui';
import { CorePage } from './core-page';
import { FieldsPage } from './fields-page';
import { ListPage } from './list-page';
import { MapPage } from './map-page';
import { go, settings } from './settings';

const pages: Record<string, (props: { palette: Palette }) => React.ReactNode> = {
  core: CorePage,
  fields: FieldsPage,
  list: ListPage,
  map: MapPage,
};

function Gallery() {
  const palette = usePalette();
  const Page = pages[settings.page] ?? CorePage;
  return (
    <View style={{ flex: 1, backgroundColor: palette.background }}>
      <StatusBar dark={palette.isDark} background={palette.background} />
      {!settings.bare && <Controls palette={palette} />}
      <Page palette={palette} />
    </View>
  );
}

/** `?bare` hides them for a clean picture. */
function Controls({ palette }: { palette: Palette }) {
  const choices = [
    ...Object.keys(pages).map((page) => ({ page })),
    { theme: palette.isDark ? 'light' : 'dark' },
    { text: settings.text === 1 ? '2' : '1' },
    { language: settings.language === 'de' ? 'en' : 'de' },
    ...['#1d4ed8', '#fde047', '#757575'].map((accent) => ({ accent })),
  ];
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.xs, padding: spacing.xs }}>
      {choices.map((choice) => (
        <Button
          key={JSON.stringify(choice)}
          palette={palette}
          variant="quiet"
          size="small"
          inline
          label={Object.entries(choice).flat().join(' ')}
          onPress={() => go(choice)}
        />
      ))}
    </View>
  );
}

const root = document.getElementById('root');
setSecret('dorv.theme', settings.theme).then(() => {
  if (!root) return;
  createRoot(root).render(
    <ThemeProvider>
      <ToastProvider>
        <Gallery />
      </ToastProvider>
    </ThemeProvider>,
  );
});
