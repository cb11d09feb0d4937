import { View } from 'react-native';
import { isAppRoute } from '@/data/app-route';
import { useT } from '@/data/translation';
import { say } from '@/i18n';
import type { DashboardPayload, DashboardPin } from '@/rules/schemas/dashboard-payload';
import { type Palette, PinMap, spacing } from '@/ui';
import { Breakdown } from './breakdown';
import { Calendar } from './calendar';
import { Clock } from './clock';
import { Figures, figuresIn } from './figures';
import { type Open, Rows, Timeline } from './lists';

const inset = { paddingHorizontal: spacing.lg };

interface WidgetProps {
  palette: Palette;
  payload: DashboardPayload;
  currency: string;
  onOpen: Open;
  /** Tells while a finger moves a map. */
  onInteracting: (active: boolean) => void;
}

/** What stands below a widget's title. Its rows run from edge to edge. */
export function Widget({ palette, payload, currency, onOpen, onInteracting }: WidgetProps) {
  const t = useT();
  const named = <Pin extends DashboardPin>(pins: Pin[] = []) =>
    pins.map((pin) => ({ ...pin, label: say(t, pin.label) }));
  switch (payload.kind) {
    case 'list':
      return <Rows palette={palette} {...payload} onOpen={onOpen} />;
    case 'timeline':
      return <Timeline palette={palette} entries={payload.entries} onOpen={onOpen} />;
    case 'calendar':
      return <Calendar palette={palette} payload={payload} onOpen={onOpen} />;
    case 'breakdown':
      return <Breakdown palette={palette} parts={payload.parts} />;
    case 'figures':
      return (
        <View style={inset}>
          <Figures palette={palette} figures={payload.figures} format={figuresIn(currency)} />
        </View>
      );
    case 'clock':
      return (
        <View style={inset}>
          <Clock palette={palette} />
        </View>
      );
    case 'map':
      return (
        <View style={inset}>
          <PinMap
            palette={palette}
            pins={named(payload.jobs)}
            people={named(payload.people)}
            sites={named(payload.sites)}
            onPressPin={({ route }) => isAppRoute(route) && onOpen(route)}
            onInteracting={onInteracting}
          />
        </View>
      );
    default:
      // A newer service may know more.
      return null;
  }
}
