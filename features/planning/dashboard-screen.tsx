import { Card, Screen, usePalette } from '@/ui';
import { WorkdayControl } from './clock-control';

/** What the member needs at the start and the end of the day. */
export function DashboardScreen() {
  const palette = usePalette();
  return (
    <Screen palette={palette} scroll>
      <Card palette={palette}>
        <WorkdayControl palette={palette} />
      </Card>
    </Screen>
  );
}
