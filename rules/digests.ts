/*
 * Decides when a periodic digest is due, what stretch of time it covers and what it says.
 * DIGEST_SECTIONS drives the content: the ids, the type of the totals and the figures all derive
 * from it. A stored choice becomes section ids, these pick figures from the totals, and the
 * figures become one line of text. The current time is passed in by the caller, and nothing is
 * remembered between calls.
 */
import { DAY_MS } from './day-keys';
import { type Instant, toMs } from './zoned-time';

export const DIGEST_FREQUENCIES = ['off', 'daily', 'weekly'] as const;
export type DigestFrequency = (typeof DIGEST_FREQUENCIES)[number];

/** A run that comes a little early must not push the digest to the next one. */
const EARLY_MS = 5 * 60_000;
/**
 * Counted in periods: four days for a daily digest, four weeks for a weekly one.
 */
const LONGEST_LOOK_BACK_PERIODS = 4;

interface DigestSection {
  id: string;
  totalsKey: string;
  label: string;
  singular?: string;
  money: boolean;
  /** A balance rather than activity of the period. */
  standing: boolean;
}

const count = { money: false, standing: false };

/**
 * The order here is the order of the digest. `as const` keeps the ids and keys as literal types,
 * from which the types below are built.
 */
export const DIGEST_SECTIONS = [
  {
    id: 'jobs_completed',
    totalsKey: 'jobsCompleted',
    label: 'Jobs completed',
    singular: 'job completed',
    ...count,
  },
  { id: 'jobs_booked', totalsKey: 'jobsScheduled', label: 'Jobs booked', singular: 'job booked', ...count },
  { id: 'collected', totalsKey: 'collectedCents', label: 'Collected', money: true, standing: false },
  {
    id: 'invoices_raised',
    totalsKey: 'invoicesRaised',
    label: 'Invoices raised',
    singular: 'invoice raised',
    ...count,
  },
  {
    id: 'estimates_sent',
    totalsKey: 'estimatesSent',
    label: 'Estimates sent',
    singular: 'estimate sent',
    ...count,
  },
  {
    id: 'estimates_approved',
    totalsKey: 'estimatesApproved',
    label: 'Estimates approved',
    singular: 'estimate approved',
    ...count,
  },
  {
    id: 'new_customers',
    totalsKey: 'newCustomers',
    label: 'New customers',
    singular: 'new customer',
    ...count,
  },
  {
    id: 'outstanding',
    totalsKey: 'outstandingCents',
    label: 'Still outstanding',
    money: true,
    standing: true,
  },
] as const satisfies readonly DigestSection[];

export type DigestSectionId = (typeof DIGEST_SECTIONS)[number]['id'];
/**
 * A new section adds its `totalsKey` here, so code that builds totals will not compile until it
 * supplies the number.
 */
export type DigestTotals = Record<(typeof DIGEST_SECTIONS)[number]['totalsKey'], number>;

export const DIGEST_SECTION_IDS: readonly DigestSectionId[] = DIGEST_SECTIONS.map((section) => section.id);

export interface DigestFigure {
  id: DigestSectionId;
  label: string;
  singular?: string;
  value: number;
  money: boolean;
}

export function isDigestFrequency(value: unknown): value is DigestFrequency {
  return DIGEST_FREQUENCIES.some((frequency) => frequency === value);
}

/**
 * Whatever is not "weekly" counts as one day, unknown values included.
 */
const periodMs = (frequency: string) => (frequency === 'weekly' ? 7 : 1) * DAY_MS;

export function isDigestDue(frequency: string, lastSentAt: string | null | undefined, now: Instant): boolean {
  if (frequency === 'off') return false;
  const sinceLast = toMs(now) - toMs(lastSentAt ?? '');
  // A missing or unreadable last sending gives NaN and counts as due, so a first digest goes out
  // at once.
  return Number.isNaN(sinceLast) || sinceLast >= periodMs(frequency) - EARLY_MS;
}

/** From the last sending on, unless that lies too far back: then one period. */
export function digestPeriod(frequency: string, lastSentAt: string | null | undefined, now: Instant) {
  const to = toMs(now);
  const last = toMs(lastSentAt ?? '');
  const period = periodMs(frequency);
  // A comparison with NaN is false, so without a readable last sending this also falls back to one
  // period.
  const from = last >= to - LONGEST_LOOK_BACK_PERIODS * period ? last : to - period;
  return { from: new Date(from).toISOString(), to: new Date(to).toISOString() };
}

export function isDigestSection(value: unknown): value is DigestSectionId {
  return DIGEST_SECTION_IDS.some((id) => id === value);
}

/** The stored choice in the digest's own order; all sections when none is stored. */
export function parseDigestSections(stored: unknown): DigestSectionId[] {
  // Filtering the known ids, not the stored ones, gives the fixed order and drops unknown and
  // repeated entries.
  const chosen = DIGEST_SECTION_IDS.filter((id) => Array.isArray(stored) && stored.includes(id));
  // A copy, so a caller that changes its result leaves the shared list intact.
  return chosen.length > 0 ? chosen : [...DIGEST_SECTION_IDS];
}

export function digestFigures(totals: DigestTotals, sections: readonly DigestSectionId[]): DigestFigure[] {
  // Zero totals produce no figure. `totalsKey` and `standing` are taken off, as a figure carries
  // its value directly.
  return DIGEST_SECTIONS.filter(({ id, totalsKey }) => sections.includes(id) && totals[totalsKey] > 0).map(
    ({ totalsKey, standing, ...section }) => ({ ...section, value: totals[totalsKey] }),
  );
}

export function digestSummaryLine(
  figures: readonly DigestFigure[],
  formatCents: (cents: number) => string,
): string {
  return figures
    .map(({ value, money, label, singular }) => {
      // The singular is for a count of exactly 1; an amount of one cent keeps its label.
      const words = value === 1 && !money ? (singular ?? label) : label;
      return `${money ? formatCents(value) : value} ${words.toLowerCase()}`;
    })
    .join(' · ');
}

/** Money that is still outstanding is no news by itself. */
export function digestHasContent(
  totals: DigestTotals,
  sections: readonly DigestSectionId[] = DIGEST_SECTION_IDS,
): boolean {
  // Follows the same tests as `digestFigures` but skips standing sections, so a digest can have
  // figures and still no content.
  return DIGEST_SECTIONS.some(
    ({ id, totalsKey, standing }) => !standing && sections.includes(id) && totals[totalsKey] > 0,
  );
}

export function digestNeedsInvoices(sections: readonly DigestSectionId[]): boolean {
  // Keep this in step with DIGEST_SECTIONS: a new section is not covered until its id is added
  // here.
  return sections.some((id) => id === 'collected' || id === 'invoices_raised' || id === 'outstanding');
}

export { isDigestDue as isScheduleDue, isDigestFrequency as isScheduleFrequency };
