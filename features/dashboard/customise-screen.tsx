import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import type { DashboardData, DashboardWidget } from '@/rules/schemas/dashboard-payload';
import {
  Card,
  FormScreen,
  Icon,
  IconButton,
  type Palette,
  PermittedScreen,
  ReadPage,
  SubmitFooter,
  spacing,
  Touch,
  textIsLarge,
  tintOn,
  touch,
  type,
  usePalette,
  useRowOrder,
  useSubmit,
  useWayBack,
} from '@/ui';
import { useDashboard, useSaveDashboardLayout } from './dashboard';
import { DASHBOARD_PERMISSIONS } from './permissions';

export function CustomiseDashboardScreen() {
  const t = useT();
  return (
    <PermittedScreen title={t('mobile.widgets.title')} permission={DASHBOARD_PERMISSIONS}>
      <CustomiseDashboard />
    </PermittedScreen>
  );
}

function CustomiseDashboard() {
  const palette = usePalette();
  const t = useT();
  return (
    <ReadPage palette={palette} read={useDashboard()} couldNotLoad={t('mobile.dashboard.couldNotLoad')}>
      {(dashboard) => <Choice palette={palette} dashboard={dashboard} />}
    </ReadPage>
  );
}

type Chosen = Pick<DashboardWidget, 'id' | 'type' | 'title'>;

/** What stands on the dashboard, in which order, and what else could. */
function Choice({ palette, dashboard }: { palette: Palette; dashboard: DashboardData }) {
  const t = useT();
  const [edited, setEdited] = useState<Chosen[] | null>(null);
  const chosen: Chosen[] = edited ?? dashboard.widgets;
  const order = useRowOrder(chosen, ({ id }) => id, setEdited);
  const offered = dashboard.available.filter(({ type }) => !chosen.some((widget) => widget.type === type));
  const leave = useWayBack('/dashboard');
  const save = useSubmit(useSaveDashboardLayout(), {
    label: t('common.save'),
    leave,
    done: () => ({ title: t('mobile.widgets.saved'), variant: 'success' }),
  });
  const quiet = [type.body, styles.inset, { color: palette.mutedForeground }];

  return (
    <FormScreen
      palette={palette}
      order={order}
      footer={
        <SubmitFooter palette={palette} submit={save} input={chosen.map(({ id, type }) => ({ id, type }))} />
      }
    >
      <Card rows palette={palette} title={t('mobile.widgets.onYourDashboard')}>
        {chosen.length === 0 && <Text style={quiet}>{t('mobile.widgets.nothingYet')}</Text>}
        {chosen.map((widget, place) => (
          <View key={widget.id} onLayout={order.measure(widget)}>
            <ChosenRow
              palette={palette}
              title={widget.title}
              isFirst={place === 0}
              isLast={place === chosen.length - 1}
              onMove={(by) => order.move(place, by)}
              onRemove={() => setEdited(chosen.filter(({ id }) => id !== widget.id))}
            />
          </View>
        ))}
      </Card>
      <Card rows palette={palette} title={t('vehicles.pick.addOne')}>
        {offered.length === 0 && <Text style={quiet}>{t('mobile.widgets.allOn')}</Text>}
        {offered.map((widget, place) => (
          <Touch
            key={widget.type}
            onPress={() => setEdited([...chosen, { ...widget, id: `m-${widget.type}-${chosen.length}` }])}
            style={[
              styles.row,
              styles.offer,
              place < offered.length - 1 && [styles.divided, { borderBottomColor: palette.border }],
            ]}
          >
            <Text style={[type.body, styles.name, { color: palette.foreground }]}>{widget.title}</Text>
            <Icon name="add" size={22} color={tintOn(palette, palette.primary)} />
          </Touch>
        ))}
      </Card>
    </FormScreen>
  );
}

interface ChosenRowProps {
  palette: Palette;
  title: string;
  isFirst: boolean;
  isLast: boolean;
  onMove: (by: 1 | -1) => void;
  onRemove: () => void;
}

function ChosenRow({ palette, title, isFirst, isLast, onMove, onRemove }: ChosenRowProps) {
  const t = useT();
  const name = { name: title };
  return (
    <View style={[styles.row, !isLast && [styles.divided, { borderBottomColor: palette.border }]]}>
      <Text style={[type.body, styles.name, textIsLarge() && styles.ownLine, { color: palette.foreground }]}>
        {title}
      </Text>
      <IconButton
        palette={palette}
        icon="chevron-up"
        label={t('mobile.dashboard.moveUp', name)}
        color={palette.foreground}
        disabled={isFirst}
        onPress={() => onMove(-1)}
      />
      <IconButton
        palette={palette}
        icon="chevron-down"
        label={t('mobile.dashboard.moveDown', name)}
        color={palette.foreground}
        disabled={isLast}
        onPress={() => onMove(1)}
      />
      <IconButton
        palette={palette}
        icon="close"
        label={t('mobile.act.removeName', name)}
        color={tintOn(palette, palette.destructive)}
        onPress={onRemove}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  inset: { padding: spacing.lg },
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    minHeight: touch.min,
    paddingLeft: spacing.lg,
  },
  offer: { paddingRight: spacing.lg },
  divided: { borderBottomWidth: StyleSheet.hairlineWidth },
  name: { flex: 1, paddingVertical: spacing.sm },
  ownLine: { flexBasis: '100%' },
});
