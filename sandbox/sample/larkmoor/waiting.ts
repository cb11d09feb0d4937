/*
 * Lists jobs that came in but are on no route, some with a day the customer asked for and some
 * with an engineer in mind. waitingJobs in visits.ts makes each a scheduled visit at the
 * customer's first site, and gives it a slot only if there is a wish. They also count as work that
 * the site has had, so no route repeats them there.
 */
import type { KnownCustomer } from './customers';
import type { Engineer } from './team';
import type { WorkKey } from './works';

interface WaitingJob {
  work: WorkKey;
  customer: KnownCustomer;
  /**
   * Makes the job's id, so no two entries may share one.
   */
  title: string;
  /**
   * Null stays null here; the work's usual wishes don't step in.
   */
  text: string | null;
  /**
   * Sets the booking time, and so the job's place in the sorted list.
   */
  hoursAgo: number;
  /** From the web site; the rest was taken down in the office. */
  source?: 'booking' | 'quote';
  /** The day that the customer asked for, in working days from today, and the time. */
  wish?: [workday: number, time: string];
  /**
   * Taken as it stands: naming Callum here would not bring the apprentice along. It may be set
   * without a date.
   */
  crew?: Engineer[];
}

/** Jobs that nobody has put on a route yet. */
export const WAITING: WaitingJob[] = [
  {
    work: 'tap',
    customer: 'Chloe Tremayne',
    title: 'Kitchen tap',
    text: 'It drips, and the handle is loose. Any morning next week would be lovely.',
    hoursAgo: 1,
    source: 'booking',
    wish: [3, '09:00'],
  },
  {
    work: 'newBoiler',
    customer: 'Oliver Stannard',
    title: 'Quote: boiler for a four-bedroom house',
    text:
      'We are extending at the back and will have two bathrooms instead of one. The boiler now is a 24 kW combi ' +
      'from the previous owners, no papers. We would like to know whether it can stay, what a larger one costs, ' +
      'and whether a cylinder makes more sense. Builders start in six weeks.',
    hoursAgo: 5,
    source: 'quote',
  },
  {
    work: 'service',
    customer: 'Mei-Lin Foster',
    title: 'Boiler service',
    text: null,
    hoursAgo: 22,
    source: 'booking',
    wish: [6, '13:00'],
  },
  {
    work: 'radiators',
    customer: 'St Bride’s Church Hall',
    title: 'Quote: radiators in the main hall',
    text: 'The parish council meets on the 20th and would like two prices.',
    hoursAgo: 49,
    source: 'quote',
  },
  {
    work: 'flush',
    customer: 'Walter Ames',
    title: 'Power flush',
    text: 'Talked about it at the last service. Ring his daughter for a date, not him.',
    hoursAgo: 75,
  },
  {
    work: 'gasRecord',
    customer: 'Harbour Lane Lettings',
    title: 'Gas safety record, Thimble Street',
    text: 'Runs out next month. Waiting for the new tenant’s number.',
    hoursAgo: 120,
    crew: ['priya'],
  },
  {
    work: 'outsideTap',
    customer: 'Kershaw & Daughters Builders',
    title: 'Outside taps for the show house',
    text: null,
    hoursAgo: 190,
    crew: ['marcus'],
  },
];
