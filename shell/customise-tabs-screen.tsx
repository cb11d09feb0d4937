import { useIsFocused } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSession } from '@/data/session';
import { inEnglish, useT } from '@/data/translation';
import {
  Button,
  Card,
  FormScreen,
  Icon,
  IconButton,
  type Palette,
  type RowOrder,
  spacing,
  Touch,
  textIsLarge,
  tintOn,
  touch,
  type,
  usePalette,
  useRowOrder,
  useSubmit,
} from '@/ui';
import { MAX_TABS, type NavScreen, screensFor, splitNavigation } from './navigation';
import { useTabPreference } from './tab-preference';

/** Which screens stand on the tab bar, and in what order. */
export function CustomiseTabsScreen() {
  const palette = usePalette();
  const t = useT();
  const { membership } = useSession();
  const { chosen, save } = useTabPreference();
  const [edited, setEdited] = useState<NavScreen[] | null>(null);
  // A tab's screen outlives the visit; what was not saved must not.
  if (!useIsFocused() && edited) setEdited(null);

  const permissions = membership?.permissions ?? [];
  const allowed = screensFor(permissions);
  const limit = allowed.length > MAX_TABS ? MAX_TABS - 1 : MAX_TABS;
  // Until the member changes something, the list is the bar as it stands.
  const picked = (edited ?? splitNavigation(permissions, chosen).tabs).filter((screen) =>
    allowed.includes(screen),
  );
  const order = useRowOrder(picked, ({ route }) => route, setEdited);

  const saving = useSubmit<string[] | null, void>(
    { mutateAsync: save, error: null },
    {
      label: t('common.save'),
      done: (_, tabs) => ({
        title: t(tabs ? 'mobile.tabs.saved' : 'mobile.tabs.backToDefault'),
        variant: 'success',
      }),
      couldNot: t('mobile.tabs.customise'),
    },
  );

  const intro = inEnglish(
    `Pick up to ${limit} for the bar along the bottom, in the order you want them. Everything else stays one tap away under More.`,
    '',
  );
  return (
    <FormScreen
      palette={palette}
      order={order}
      footer={
        <Button
          palette={palette}
          label={saving.label}
          busy={saving.busy}
          disabled={picked.length === 0}
          onPress={() => saving.send(picked.map(({ route }) => route))}
        />
      }
    >
      {intro && <Caption palette={palette}>{intro}</Caption>}

      <OnTheBar palette={palette} picked={picked} order={order} onChange={setEdited} />
      <OffTheBar
        palette={palette}
        left={allowed.filter((screen) => !picked.includes(screen))}
        full={picked.length >= limit}
        onAdd={(screen) => setEdited([...picked, screen])}
      />

      <Button
        variant="quiet"
        palette={palette}
        label={t('dashboard.resetToDefault')}
        disabled={saving.busy}
        onPress={() => {
          setEdited(null);
          saving.send(null);
        }}
      />
    </FormScreen>
  );
}

interface OnTheBarProps {
  palette: Palette;
  picked: NavScreen[];
  order: RowOrder<NavScreen>;
  onChange: (picked: NavScreen[]) => void;
}

function OnTheBar({ palette, picked, order, onChange }: OnTheBarProps) {
  const t = useT();

  return (
    <Card palette={palette} title={t('mobile.tabs.onTheBar')}>
      <View>
        {picked.map((screen, place) => {
          const name = { screen: t(screen.labelKey) };
          return (
            <View
              key={screen.route}
              onLayout={order.measure(screen)}
              style={[styles.line, textIsLarge() && styles.stacked]}
            >
              <ScreenName palette={palette} screen={screen} />
              <View style={styles.buttons}>
                <IconButton
                  icon="chevron-up"
                  label={t('mobile.tabs.moveLeft', name)}
                  palette={palette}
                  color={palette.foreground}
                  disabled={place === 0}
                  onPress={() => order.move(place, -1)}
                />
                <IconButton
                  icon="chevron-down"
                  label={t('mobile.tabs.moveRight', name)}
                  palette={palette}
                  color={palette.foreground}
                  disabled={place === picked.length - 1}
                  onPress={() => order.move(place, 1)}
                />
                <IconButton
                  icon="close"
                  label={t('mobile.tabs.remove', name)}
                  palette={palette}
                  color={tintOn(palette, palette.destructive)}
                  onPress={() => onChange(picked.filter((other) => other !== screen))}
                />
              </View>
            </View>
          );
        })}
        {picked.length === 0 && <Caption palette={palette}>{t('mobile.tabs.nothingPinned')}</Caption>}
      </View>
    </Card>
  );
}

interface OffTheBarProps {
  palette: Palette;
  left: NavScreen[];
  /** No further screen can be added. */
  full: boolean;
  onAdd: (screen: NavScreen) => void;
}

function OffTheBar({ palette, left, full, onAdd }: OffTheBarProps) {
  const t = useT();
  return (
    <Card palette={palette} title={t('vehicles.pick.addOne')}>
      <View>
        {left.map((screen) => (
          <Touch
            key={screen.route}
            aria-label={t(screen.labelKey)}
            disabled={full}
            onPress={() => onAdd(screen)}
            style={({ pressed }) => [styles.line, { opacity: full ? 0.35 : pressed ? 0.6 : 1 }]}
          >
            <ScreenName palette={palette} screen={screen} />
            <View style={styles.square}>
              <Icon name="add" size={22} color={tintOn(palette, palette.primary)} />
            </View>
          </Touch>
        ))}
        {left.length === 0 && <Caption palette={palette}>{t('mobile.tabs.allOnBar')}</Caption>}
      </View>
      {left.length > 0 && full && <Caption palette={palette}>{t('mobile.tabs.barFull')}</Caption>}
    </Card>
  );
}

function Caption({ palette, children }: { palette: Palette; children: ReactNode }) {
  return <Text style={[type.caption, { color: palette.mutedForeground }]}>{children}</Text>;
}

function ScreenName({ palette, screen }: { palette: Palette; screen: NavScreen }) {
  const t = useT();
  return (
    <View style={styles.name}>
      <Icon name={screen.icon} size={22} color={palette.mutedForeground} />
      <Text style={[type.body, { flex: 1, color: palette.foreground }]}>{t(screen.labelKey)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  // The buttons' room reaches into the card's edge, so that their pictures stand in line with it.
  line: { flexDirection: 'row', alignItems: 'center', minHeight: touch.min, marginRight: -spacing.md },
  // Large letters need the whole line.
  stacked: { flexDirection: 'column', alignItems: 'stretch', paddingTop: spacing.sm },
  name: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end' },
  square: { width: touch.min, height: touch.min, alignItems: 'center', justifyContent: 'center' },
});
