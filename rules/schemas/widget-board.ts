import { z } from 'zod';

export const BOARD_COLUMNS = 4;
export const WIDGET_MIN_HEIGHT = 80;

/** The fields that a widget has on every board. */
export const widgetFields = {
  id: z.string().min(1),
  w: z.int().min(1).max(BOARD_COLUMNS).optional(),
  h: z.int().min(WIDGET_MIN_HEIGHT).optional(),
};

export type WidgetLike = Record<string, unknown>;

export function isRecord(value: unknown): value is WidgetLike {
  return typeof value === 'object' && value !== null;
}

/** Keeps the widgets that the board knows; an older one without a width takes one column. */
export function knownWidgets(entries: readonly unknown[], types: readonly string[]): WidgetLike[] {
  return entries
    .filter(isRecord)
    .filter(({ type }) => typeof type === 'string' && types.includes(type))
    .map((widget) => ({ w: 1, ...widget }));
}

/** Brings a stored layout into the form that the board's schema tests; anything else comes back as it is. */
export function normalizeLayout(value: unknown, types: readonly string[]): unknown {
  return isRecord(value) && Array.isArray(value.widgets)
    ? { widgets: knownWidgets(value.widgets, types) }
    : value;
}
