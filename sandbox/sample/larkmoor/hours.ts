/*
 * Turns the visits into clock entries for the team, from the first workday up to the present
 * moment. For field staff, routeOf picks a member's stops for a day and clockRoute fills the time
 * around them with travel, breaks and yard work; today goes through clockUntilNow, which drops
 * what would lie in the future. Office staff have the same fixed day each time. Times are compared
 * as text throughout, so they must all have the same format.
 */
import { addMinutes, toMs } from '@/rules';
import type { Calendar } from '../calendar';
import { makeDice } from '../seeded';
import type { Rows } from '../store';
import { id, inBusiness } from './business';
import { ENGINEERS, isAway, type MemberKey, memberId } from './team';
import { FIRST_DAY, isFinished, type Visit } from './visits';

interface Entry {
  entry_type: 'work' | 'break' | 'travel';
  clock_in: string;
  /** Null while it runs. */
  clock_out: string | null;
  /**
   * Set on work at a customer's; travel, breaks and time in the yard have none, and so no job and
   * no coordinates.
   */
  visit?: Visit;
}

interface Stop {
  visit: Visit;
  start: string;
  end: string;
}

const FIELD_STAFF: MemberKey[] = [...ENGINEERS, 'jamie'];
const OFFICE_STAFF: MemberKey[] = ['joanne', 'sam'];

/** What everybody's clock says about the last weeks, and about today up to now. */
export function makeHours(calendar: Calendar, visits: readonly Visit[]): Rows {
  const dice = makeDice('hours');
  // Gathers everybody's entries in one list; the member is needed for the id and the row.
  const entries: (Entry & { member: MemberKey })[] = [];
  const add = (member: MemberKey, day: Entry[]) =>
    entries.push(...day.map((entry) => ({ ...entry, member })));

  for (let workday = FIRST_DAY; workday <= 0; workday += 1) {
    const at = (time: string) => calendar.at(calendar.workday(workday), time);
    for (const member of FIELD_STAFF) {
      const route = routeOf(member, workday, visits);
      // Past days are filled up to 16:30, today ends with what is happening now.
      add(member, workday === 0 ? clockUntilNow(route, calendar) : clockRoute(route, at('16:30')));
    }
    for (const member of OFFICE_STAFF) {
      // The office has no entries for today. Field staff need no such check for absence, since a
      // day without stops yields no entries.
      if (workday === 0 || isAway(member, workday)) continue;
      add(member, [
        { entry_type: 'work', clock_in: at('08:30'), clock_out: at('12:30') },
        { entry_type: 'break', clock_in: at('12:30'), clock_out: at('13:00') },
        { entry_type: 'work', clock_in: at('13:00'), clock_out: at('17:00') },
      ]);
    }
  }

  // Member and visit are taken out because they aren't columns. The id is made of member and
  // start, so two entries of one person must not begin at the same moment.
  return {
    time_entries: entries.map(({ member, visit, ...entry }) => {
      const place = visit?.site?.address;
      return {
        id: id('hours', member, entry.clock_in),
        ...inBusiness,
        ...entry,
        team_member_id: memberId(member),
        job_id: visit?.id,
        clock_in_latitude: place?.lat,
        clock_in_longitude: place?.lng,
        source: visit && dice.chance(15) ? 'auto' : null,
      };
    }),
  };
}

function routeOf(member: MemberKey, workday: number, visits: readonly Visit[]): Stop[] {
  const stops = visits.flatMap((visit): Stop[] => {
    const { slot, crew, stage, work } = visit;
    // A visit without a slot drops out here too, as undefined equals no workday.
    if (slot?.workday !== workday || !crew.includes(member) || stage === 'cancelled') return [];
    // A window says when the engineer may arrive and not how long he stays, so the end comes from
    // the work: a start at 08:00 with 90 minutes gives 09:30.
    return [
      { visit, start: slot.start, end: slot.isWindow ? addMinutes(slot.start, work.minutes) : slot.end },
    ];
  });
  return stops.sort((a, b) => a.start.localeCompare(b.start));
}

/** There, at work, a break in the long gap, and into the yard until the day is over. */
function clockRoute(route: readonly Stop[], closes?: string): Entry[] {
  const [first] = route;
  if (!first) return [];
  const entries: Entry[] = [];
  // The end of the time accounted for so far. It starts 20 minutes before the first stop, which
  // leaves room for the drive there.
  let free = addMinutes(first.start, -20);
  // Books the time from free up to until and moves free on. A stretch without length adds no
  // entry, for instance the travel between two stops that follow directly.
  const spend = (entry_type: Entry['entry_type'], until: string, visit?: Visit) => {
    if (until > free) entries.push({ entry_type, clock_in: free, clock_out: until, visit });
    free = until;
  };
  for (const { visit, start, end } of route) {
    // A gap of 60 minutes becomes a break of 30 and travel of 30, one of 45 or less is all travel.
    if (toMs(start) - toMs(free) > 45 * 60_000) spend('break', addMinutes(free, 30));
    spend('travel', start);
    spend('work', end, visit);
  }
  // After a last job until 15:00 the drive takes until 15:20 and the yard until 16:30. If the
  // drive would reach closing time or pass it, the day ends with the job.
  if (closes && addMinutes(free, 20) < closes) {
    spend('travel', addMinutes(free, 20));
    spend('work', closes);
  }
  return entries;
}

/** The stages of today's jobs are fixed, the hour of the day is not: what can't have happened yet is left out. */
function clockUntilNow(route: readonly Stop[], calendar: Calendar): Entry[] {
  const done = route.filter(({ visit }) => isFinished(visit) || visit.stage === 'waiting_parts');
  // Stages are fixed, so a job can count as done although its slot is later today. Entries that
  // haven't ended before now are left out.
  const entries = clockRoute(done).filter((entry) => entry.clock_out && entry.clock_out < calendar.ago(0));
  const current = route.find(({ visit }) => visit.stage === 'on_site' || visit.stage === 'travelling')?.visit;
  if (!current) return entries;

  const lastEnd = entries.at(-1)?.clock_out;
  const sinceLately = calendar.ago(35);
  // Running entries began 35 minutes ago, or when the last one ended if that is more recent. At
  // 11:00 a last end of 10:50 gives 10:50, one of 09:00 gives 10:25; so the two never overlap.
  const clock_in = lastEnd && lastEnd > sinceLately ? lastEnd : sinceLately;
  return [
    ...entries,
    current.stage === 'on_site'
      ? { entry_type: 'work', clock_in, clock_out: null, visit: current }
      : { entry_type: 'travel', clock_in, clock_out: null },
  ];
}
