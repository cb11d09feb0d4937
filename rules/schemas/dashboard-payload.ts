import type { KeyedMessage } from '@/i18n';
import type { DashboardWidgetType } from './dashboard-layout';

/** Shown as it is, or in the member's language. */
export type Label = string | KeyedMessage;

export type FigureFormat = 'currency' | 'percent';

export interface DashboardFigure {
  label: Label;
  /** Whole cents when it is money. */
  value: number;
  format?: FigureFormat;
}

export interface DashboardRow {
  id: string;
  title: string;
  subtitle?: string | null;
  /** Where a tap leads. */
  route?: string | null;
  badge?: string | null;
  /** "#" and six hexadecimal digits, as all colours here. */
  badgeColor?: string | null;
  meta?: string | null;
  color?: string | null;
}

export interface DashboardPart {
  label: Label;
  count: number;
  color?: string | null;
}

export interface TimelineEntry {
  id: string;
  /** After midnight. */
  startMinutes: number;
  title: string;
  subtitle?: string | null;
  route?: string | null;
}

export interface CalendarEntry {
  id: string;
  time: string;
  title: string;
  route: string;
}

export interface DashboardPin {
  id: string;
  lat: number;
  lng: number;
  label: Label;
  detail?: string | null;
  route?: string | null;
}

/** What a widget shows; its kind says how. Days are day keys. */
export type DashboardPayload =
  | { kind: 'action'; label: string; route: string }
  | {
      kind: 'stat';
      value: number;
      format?: FigureFormat;
      caption?: string | null;
      tone?: 'default' | 'good' | 'warn' | 'bad';
      meterPercent?: number | null;
    }
  | { kind: 'figures'; figures: DashboardFigure[] }
  | { kind: 'list'; rows: DashboardRow[]; emptyText: string }
  | { kind: 'breakdown'; parts: DashboardPart[] }
  | { kind: 'timeline'; entries: TimelineEntry[] }
  | {
      kind: 'calendar';
      monthStart: string;
      today: string;
      counts: Record<string, number>;
      days: Record<string, CalendarEntry[]>;
    }
  | {
      kind: 'map';
      jobs: DashboardPin[];
      people: DashboardPin[];
      sites?: (DashboardPin & { kind: string })[];
    }
  | {
      kind: 'clock';
      open: boolean;
      jobId: string | null;
      jobTitle: string | null;
      jobNumber: number | null;
    };

export interface DashboardWidget {
  id: string;
  type: DashboardWidgetType;
  title: string;
  payload: DashboardPayload;
}

export interface DashboardData {
  /** In the member's order. */
  widgets: DashboardWidget[];
  /** What the member's role may put on it. */
  available: { type: DashboardWidgetType; title: string }[];
  /** ISO 4217; US dollars when absent. */
  currency?: string;
}
