import type { ReactNode } from 'react';
import { useBusinessClock } from '@/data/business-settings';
import { type Palette, ReadPage, usePalette } from '@/ui';

interface OnBusinessClockProps {
  couldNotLoad: string;
  children: (page: { palette: Palette; zone: string }) => ReactNode;
}

/** A page whose days and months are the business's own: it opens once the zone of its clocks is known. */
export function OnBusinessClock({ couldNotLoad, children }: OnBusinessClockProps) {
  const palette = usePalette();
  return (
    <ReadPage palette={palette} read={useBusinessClock()} couldNotLoad={couldNotLoad}>
      {(zone) => children({ palette, zone })}
    </ReadPage>
  );
}
