/*
 * Makes the list of jobs from three sources: today's visits written by hand, the waiting jobs, and
 * routes drawn for the working days around today. The first two are made first, because the routes
 * must know what each site has already had. One dice and one list of places are passed through all
 * the routes, so each depends on those before it. The result is sorted by booking time.
 */
import { addMinutes } from '@/rules';
import type { Calendar } from '../calendar';
import { type Dice, makeBag, makeDice } from '../seeded';
import { id, type Stage } from './business';
import { type Customer, findCustomer, type Site } from './customers';
import { ENGINEERS, type Engineer, isAway, type MemberKey } from './team';
import { TODAY } from './today';
import { WAITING } from './waiting';
import { WORKS, type Work } from './works';

/** A job as the areas around it need it. */
export interface Visit {
  id: string;
  /**
   * The object from WORKS itself, not a copy; other code compares it with ===.
   */
  work: Work;
  title: string;
  text: string | null;
  customer: Customer;
  site?: Site;
  /**
   * The engineer comes first, and expenses are put down to that person. Empty when nobody is
   * assigned, which can be so even with a slot.
   */
  crew: MemberKey[];
  stage: Stage;
  /** Which working day from today, and the moments; without them nobody has set a date. */
  slot?: { workday: number; start: string; end: string; isWindow?: boolean };
  bookedAt: string;
  source?: string;
  notes?: string[];
}

export const isFinished = ({ stage }: Visit) => stage === 'completed' || stage === 'invoiced';
/** Only these have photos and signatures: those of the older jobs would weigh on the start. */
export const isRecent = ({ slot }: Visit) => slot !== undefined && slot.workday <= 0 && slot.workday > -7;

/**
 * Working days from today, both ends included.
 */
export const FIRST_DAY = -22;
const LAST_DAY = 15;
/**
 * Minutes since midnight, like the running time in planRoute: 480, 720 and 1020.
 */
const OPENS = 8 * 60;
const LUNCH = 12 * 60;
const CLOSES = 17 * 60;

/**
 * The weights go in here once; planRoute only filters the bag and picks.
 */
const BAG = makeBag(Object.values<Work>(WORKS), (work) => work.weight);

/** Every job, in the order in which they were booked. */
export function makeVisits(calendar: Calendar, customers: readonly Customer[]): Visit[] {
  const dice = makeDice('visits');
  // Must come before places, which reads these visits to fill had.
  const visits = [...todaysVisits(calendar, customers, dice), ...waitingJobs(calendar, customers)];
  const places = customers.flatMap(({ sites }) =>
    sites.map(
      (site): Place => ({ site, had: visits.flatMap((visit) => (visit.site === site ? visit.work : [])) }),
    ),
  );
  for (let workday = FIRST_DAY; workday <= LAST_DAY; workday += 1) {
    for (const engineer of ENGINEERS) {
      // Today is already written out in TODAY, and an engineer on approved leave gets no route.
      if (workday === 0 || isAway(engineer, workday)) continue;
      visits.push(...planRoute(engineer, workday, places, calendar, dice));
    }
  }
  return visits.sort((a, b) => a.bookedAt.localeCompare(b.bookedAt));
}

function todaysVisits(calendar: Calendar, customers: readonly Customer[], dice: Dice): Visit[] {
  // Kept as literals so that 'nobody' can be told from an engineer when the crew is set.
  return ([...ENGINEERS, 'nobody'] as const).flatMap((engineer) =>
    TODAY[engineer].map(({ time: [from, to], isWindow, ...visit }): Visit => {
      const work: Work = WORKS[visit.work];
      const customer = findCustomer(customers, visit.customer);
      const start = calendar.at(calendar.today, from);
      // Without a site in the entry every label passes, so find returns the first one. Bookings
      // lie 20 to 200 hours before the start.
      return {
        id: id('job', 'today', engineer, from),
        work,
        title: visit.title ?? work.title,
        text: visit.text ?? (visit.title ? null : (work.wishes[0] ?? null)),
        customer,
        site: customer.sites.find((site) => !visit.site || site.label === visit.site),
        crew: engineer === 'nobody' ? [] : crewOf(engineer),
        stage: visit.stage,
        slot: { workday: 0, start, end: calendar.at(calendar.today, to), isWindow },
        bookedAt: calendar.past(addMinutes(start, -60 * dice.between(20, 200))),
        notes: visit.notes ?? (visit.stage === 'completed' ? work.findings.slice(0, 1) : undefined),
      };
    }),
  );
}

function waitingJobs(calendar: Calendar, customers: readonly Customer[]): Visit[] {
  return WAITING.map(({ work, customer: name, wish, hoursAgo, crew = [], ...job }) => {
    const customer = findCustomer(customers, name);
    const start = wish && calendar.at(calendar.workday(wish[0]), wish[1]);
    // The id comes from the title, so titles in WAITING must differ. A wish gives a slot as long
    // as the work takes: a tap at 09:00 ends at 09:45.
    return {
      ...job,
      id: id('job', 'waiting', job.title),
      work: WORKS[work],
      customer,
      site: customer.sites[0],
      crew,
      stage: 'scheduled',
      slot: start ? { workday: wish[0], start, end: addMinutes(start, WORKS[work].minutes) } : undefined,
      bookedAt: calendar.ago(hoursAgo * 60),
    };
  });
}

/**
 * Shared by all routes and changed by them: planRoute adds to had, which steers later routes
 * elsewhere.
 */
interface Place {
  site: Site;
  /** What the firm has done or is to do there. */
  had: Work[];
}

/** Another day of one engineer: from door to door in one corner of the city, with an hour's break at noon. */
function planRoute(engineer: Engineer, workday: number, places: Place[], calendar: Calendar, dice: Dice) {
  const route: Visit[] = [];
  const day = calendar.workday(workday);
  // The further ahead, the emptier.
  const wanted = workday < 4 ? 4 : workday < 9 ? 3 : 2;
  // Only a starting point; the loop moves on to the best place from here before the first visit.
  let place = dice.pick(places);
  let minutes = OPENS;
  while (route.length < wanted) {
    place = nextPlace(places, place);
    const { site, had } = place;
    // The work must end by 17:00, be new to this site and, for a gas record, be at a let place. A
    // boiler of 420 minutes can start at 10:00 at the latest.
    const possible = BAG.filter(
      (work) =>
        minutes + work.minutes <= CLOSES && !had.includes(work) && (work !== WORKS.gasRecord || isLet(site)),
    );
    // Ends the route early, as there is nothing to pick from.
    if (possible.length === 0) break;
    const work = dice.pick(possible);
    had.push(work);

    const start = calendar.at(day, minutes);
    const isWindow = dice.chance(8);
    // A window lasts 120 minutes for the customer, while the engineer's own time moves on by the
    // length of the work.
    route.push({
      id: id('job', engineer, workday, route.length),
      work,
      title: work.title,
      text: dice.chance(70) ? dice.pick(work.wishes) : null,
      customer: site.customer,
      site,
      crew: crewOf(engineer),
      stage: stageOn(workday, work, dice),
      slot: { workday, start, end: addMinutes(start, isWindow ? 120 : work.minutes), isWindow },
      bookedAt: calendar.past(addMinutes(start, -60 * dice.between(20, 400)), dice.between(60, 6000)),
      notes: workday < 0 && dice.chance(60) ? [dice.pick(work.findings)] : undefined,
    });
    // Noted before the time moves on, so the break is added once. A 60-minute job from 11:15 with
    // 15 minutes of travel gives 12:30, and the 45 more make it 13:15.
    const isBeforeLunch = minutes < LUNCH;
    minutes += work.minutes + 15 * dice.between(1, 2);
    if (isBeforeLunch && minutes >= LUNCH) minutes += 45;
  }
  return route;
}

/** Close by, and better still where the firm has not been for long. */
function nextPlace(places: readonly Place[], from: Place): Place {
  // A degree east is shorter than one north, hence the factor. Each earlier job weighs as much as
  // 0.02 degrees, so a place just visited can lose to a neighbour.
  const effort = ({ site, had }: Place) => {
    const north = site.address.lat - from.site.address.lat;
    const east = (site.address.lng - from.site.address.lng) * 0.62;
    return Math.hypot(north, east) + had.length * 0.02;
  };
  // On a tie the earlier place stays. The list must not be empty, or reduce throws.
  return places.reduce((best, place) => (effort(place) < effort(best) ? place : best));
}

/**
 * The order decides: days ahead need no draw, and parts are awaited only for the last four working
 * days. Older work is more often invoiced, a survey never.
 */
function stageOn(workday: number, work: Work, dice: Dice): Stage {
  if (workday > 0) return 'scheduled';
  if (dice.chance(3)) return 'cancelled';
  if (workday > -5 && dice.chance(6)) return 'waiting_parts';
  const isBilled = work !== WORKS.survey && dice.chance(workday > -3 ? 40 : 92);
  return isBilled ? 'invoiced' : 'completed';
}

/**
 * Any label but 'Home' counts as let.
 */
const isLet = (site: Site) => site.label !== 'Home';
const crewOf = (engineer: Engineer): MemberKey[] =>
  engineer === 'callum' ? ['callum', 'jamie'] : [engineer];
