import type { Palette } from '../theme/theme';
import type { Coordinate } from './map-projection';

export interface MapPin extends Coordinate {
  id: string;
  label: string;
  detail?: string | null;
  /** The app's route that the pin stands for, for whoever handles its tap. */
  route?: string | null;
}

/** A pin with the kind that draws it. */
export interface DrawnPin extends MapPin {
  kind: string;
}

export type PinShape =
  | { tag: 'path'; d: string }
  | { tag: 'circle'; cx: number; cy: number; r: number }
  | { tag: 'rect'; x: number; y: number; width: number; height: number };

type PinTable<Value> = Readonly<Record<string, Value>>;
type PaletteColor = Exclude<keyof Palette, 'isDark'>;

/** How a site looks whose kind has no picture of its own. */
const OTHER_SITE = 'site';

/** Outlines on a canvas of 24 by 24. */
export const MAP_PIN_ICONS: PinTable<readonly PinShape[]> = {
  job: [
    {
      tag: 'path',
      d: 'M14.5 6.5a4 4 0 0 0-5.3 5L4 16.7a2 2 0 0 0 3.3 3.3l5.2-5.2a4 4 0 0 0 5-5.3l-2.5 2.5-3-.5-.5-3Z',
    },
  ],
  person: [
    { tag: 'circle', cx: 12, cy: 8, r: 4 },
    { tag: 'path', d: 'M4 20a8 8 0 0 1 16 0' },
  ],
  [OTHER_SITE]: [
    { tag: 'path', d: 'M5 21V5a1 1 0 0 1 1-1h12a1 1 0 0 1 1 1v16' },
    { tag: 'path', d: 'M3 21h18M9 9h1M14 9h1M9 13h1M14 13h1M10 21v-4h4v4' },
  ],
  warehouse: [
    { tag: 'path', d: 'M3 21V9l9-5 9 5v12' },
    { tag: 'rect', x: 7, y: 13, width: 10, height: 8 },
    { tag: 'path', d: 'M7 17h10' },
  ],
  supplier: [
    { tag: 'path', d: 'M4 10v11h16V10M3 10l2-6h14l2 6Z' },
    { tag: 'path', d: 'M10 21v-6h4v6' },
  ],
};

export const MAP_PIN_COLOUR: PinTable<PaletteColor> = {
  job: 'mapJob',
  person: 'mapPerson',
  [OTHER_SITE]: 'mapSite',
  warehouse: 'mapSite',
  supplier: 'mapSite',
};

export const MAP_PIN_INK: PaletteColor = 'mapPinInk';

/** A badge is centred on its point; every other kind is a pin whose tip marks it. */
export const isMapBadge = (kind: string): boolean => kind === 'person';

export const knownPinKind = (kind: string): string =>
  Object.hasOwn(MAP_PIN_ICONS, kind) ? kind : OTHER_SITE;
