import { roundToCent } from '../money';
import { REPORT_SOURCES, type ReportColumn, type ReportSource } from './report-sources';

export const REPORT_LIMIT_MAX = 500;
export const REPORT_LIMIT_DEFAULT = 100;

export interface ReportFilter {
  column: string;
  value: string;
}

export interface ReportSort {
  column: string;
  direction: 'asc' | 'desc';
}

export interface ReportDefinition {
  source: string;
  columns: string[];
  /** The first and the last day; null leaves the end open. */
  dateFrom: string | null;
  dateTo: string | null;
  filters: ReportFilter[];
  groupBy: string | null;
  sumColumn: string | null;
  /** Groups have an order of their own. */
  sort: ReportSort | null;
  limit: number;
}

export interface ReportGroup {
  value: string;
  count: number;
  sum: number | null;
}

type Fields = Record<string, unknown>;

export function findReportSource(key: string): ReportSource | null {
  return REPORT_SOURCES.find((source) => source.key === key) ?? null;
}

/** Keeps of a stored or typed definition what the source offers; null when there is no such source. */
export function sanitiseReportDefinition(raw: Fields): ReportDefinition | null {
  const source = findReportSource(String(raw.source ?? ''));
  if (!source) return null;
  /** The name when it is that of a column which fits. */
  const columnKey = (name: unknown, fits: (column: ReportColumn) => boolean = () => true) =>
    source.columns.find((column) => column.key === name && fits(column))?.key ?? null;

  const chosen = listOf(raw.columns).flatMap((name) => columnKey(name) ?? []);
  const groupBy = columnKey(raw.groupBy, ({ groupable }) => groupable === true);
  return {
    source: source.key,
    columns: chosen.length > 0 ? [...new Set(chosen)] : source.columns.map(({ key }) => key),
    dateFrom: toDay(raw.dateFrom),
    dateTo: toDay(raw.dateTo),
    filters: listOf(raw.filters).flatMap((filter) => {
      const { column: name, value } = fieldsOf(filter);
      const column = columnKey(name, ({ filterable }) => filterable === true);
      return column !== null && typeof value === 'string' ? [{ column, value }] : [];
    }),
    groupBy,
    sumColumn: columnKey(raw.sumColumn, ({ type }) => type === 'money' || type === 'number'),
    sort: groupBy === null ? toSort(fieldsOf(raw.sort), columnKey) : null,
    limit: toLimit(raw.limit),
  };
}

const fieldsOf = (value: unknown): Fields => ({ ...(typeof value === 'object' && value) });

/** Anything but a list is no slip of a form: it must not pass as "everything". */
function listOf(value: unknown): unknown[] {
  if (value == null) return [];
  if (!Array.isArray(value)) throw new TypeError('A report lists its columns and filters.');
  return value;
}

function toDay(value: unknown): string | null {
  return typeof value === 'string' && /^\d{4}-\d{2}-\d{2}$/.test(value) ? value : null;
}

function toSort(sort: Fields, columnKey: (name: unknown) => string | null): ReportSort | null {
  const column = columnKey(sort.column);
  return column === null ? null : { column, direction: sort.direction === 'asc' ? 'asc' : 'desc' };
}

function toLimit(value: unknown): number {
  const limit = Number(value ?? 0);
  if (!Number.isFinite(limit) || limit < 1) return REPORT_LIMIT_DEFAULT;
  return Math.min(Math.floor(limit), REPORT_LIMIT_MAX);
}

/** The columns to read: a grouped report needs only the group's and the sum's. */
export function reportSelectColumns(definition: ReportDefinition): string[] {
  const { source, columns, groupBy, sumColumn } = definition;
  const known = findReportSource(source)?.columns.map(({ key }) => key) ?? [];
  const wanted = groupBy ? [groupBy, sumColumn ?? groupBy] : columns;
  return [...new Set(wanted)].filter((name) => known.includes(name));
}

/** Counts and sums the rows by their value in a column, the largest group first. */
export function groupReportRows(
  rows: readonly Fields[],
  groupBy: string,
  sumColumn?: string | null,
): ReportGroup[] {
  const groups = new Map<string, { count: number; sum: number }>();
  for (const row of rows) {
    const value = String(row[groupBy] ?? '—');
    const { count, sum } = groups.get(value) ?? { count: 0, sum: 0 };
    groups.set(value, { count: count + 1, sum: sum + Number((sumColumn && row[sumColumn]) ?? 0) });
  }
  return Array.from(groups, ([value, { count, sum }]) => ({
    value,
    count,
    sum: sumColumn ? roundToCent(sum) : null,
  })).sort((a, b) => b.count - a.count);
}
