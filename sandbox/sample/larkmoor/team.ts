/*
 * Holds the firm's people and their leave, and turns both into rows for members, commission and
 * time off. The keys of one table give ids, e-mail addresses and the types that other files use to
 * name a person. Route planning takes the list of engineers and the check for leave from here, so
 * a change to either also changes which visits exist.
 */
import { weekdayOfDate } from '@/rules';
import type { Calendar } from '../calendar';
import type { Rows, UserIds } from '../store';
import { id, inBusiness, type RoleKey } from './business';

interface Person {
  name: string;
  /**
   * The owner has no row among the roles, so makeTeam writes a null role_id for that one value.
   */
  role: 'owner' | RoleKey;
  /**
   * Full years with the firm, from which makeTeam counts back the joining date.
   */
  years: number;
  street: string;
  kin: string;
  /**
   * Keeps the person's row but makes it inactive, and leaves the key out of MEMBERS.
   */
  hasLeft?: boolean;
}

const person = (role: Person['role'], name: string, years: number, street: string, kin: string): Person => ({
  name,
  role,
  years,
  street,
  kin,
});

/**
 * Order matters: a person's place sets the phone numbers and shifts the joining date, so a new
 * entry in the middle changes everybody below it. Changing a key changes that person's id and
 * e-mail address.
 */
export const TEAM = {
  helen: person('owner', 'Helen Marlowe', 12, '3 Saddler’s Row', 'Peter Marlowe'),
  joanne: person('office_manager', 'Joanne Pike', 9, '21 Gorse Bank', 'Ian Pike'),
  sam: person('office', 'Sam Okoro', 2, '8a Tinker’s Yard', 'Grace Okoro'),
  tom: person('lead_technician', 'Tom Barlow', 10, '56 Plumtree Rise', 'Sue Barlow'),
  priya: person('technician', 'Priya Nair', 6, '14 Kettle Close', 'Arun Nair'),
  callum: person('technician', 'Callum Reid', 4, '2 Osier Walk', 'Moira Reid'),
  ewa: person('technician', 'Ewa Lis', 3, '39 Quarrel Street', 'Jan Lis'),
  marcus: person('technician', 'Marcus Bright', 2, '7 Fuller’s Hay', 'Dawn Bright'),
  jamie: person('apprentice', 'Jamie Holt', 1, '110 Larkfield Road', 'Carol Holt'),
  derek: person('yard', 'Derek Stone', 7, '5 Tinker’s Yard', 'Ann Stone'),
  nigel: { ...person('technician', 'Nigel Voss', 8, '1 Fold Lane', 'Ruth Voss'), hasLeft: true },
};
export type MemberKey = keyof typeof TEAM;

/**
 * Object.entries widens the keys to string; the cast brings back the names that memberId and
 * emailOf ask for.
 */
const PEOPLE: [MemberKey, Person][] = Object.entries(TEAM) as [MemberKey, Person][];
export const MEMBERS = PEOPLE.flatMap(([key, person]) => (person.hasLeft ? [] : [key]));
/**
 * Those who get a van and a route of their own; the apprentice is not among them. The literal
 * types are kept so that Engineer is a union of these five names, and visits are planned in this
 * order.
 */
export const ENGINEERS = ['tom', 'priya', 'callum', 'ewa', 'marcus'] as const satisfies MemberKey[];
export type Engineer = (typeof ENGINEERS)[number];

export const memberId = (key: MemberKey) => id('member', key);
/**
 * Also the key under which makeTeam and makeUsage look up a person's account in users, so both
 * sides must spell it alike.
 */
export const emailOf = (key: MemberKey) => `${key}@larkmoor.example`;

interface Leave {
  who: MemberKey;
  /** Working days from today, both included. */
  days: [from: number, to: number];
  status: 'pending' | 'approved' | 'declined';
  reason: string;
  /**
   * Absent for whole days. Only the request row uses these times; isAway counts in days.
   */
  hours?: [from: string, to: string];
  note?: string;
}

/**
 * The id of a request is made from the person and the first day, so one person can't have two that
 * start on the same day.
 */
const LEAVE: Leave[] = [
  { who: 'priya', days: [-14, -13], status: 'approved', reason: 'Long weekend' },
  { who: 'marcus', days: [6, 8], status: 'approved', reason: 'Moving house' },
  { who: 'sam', days: [10, 14], status: 'approved', reason: 'A week in Wales' },
  { who: 'jamie', days: [4, 4], status: 'pending', reason: 'College exam', hours: ['12:30', '17:00'] },
  { who: 'ewa', days: [12, 16], status: 'pending', reason: 'Visiting family' },
  {
    who: 'callum',
    days: [7, 8],
    status: 'declined',
    reason: 'Festival',
    note: 'Marcus is off those days. The week after is free.',
  },
];

/**
 * Both ends count and only approved leave does: Marcus is away on days 6, 7 and 8 but not 9, while
 * Ewa's pending request for 12 to 16 leaves her routes in place.
 */
export function isAway(who: MemberKey, workday: number): boolean {
  return LEAVE.some(
    ({ days: [from, to], ...leave }) =>
      leave.who === who && leave.status === 'approved' && from <= workday && workday <= to,
  );
}

/** Monday to Friday, and today when it is a weekend: somebody is always there to look at. */
function workingHours(today: string, openTime: string, closeTime: string) {
  // Days 0 and 6 both leave no remainder when divided by 6, so they are the closed ones unless
  // today is that day.
  return [0, 1, 2, 3, 4, 5, 6].map((day) => ({
    day,
    isOpen: day % 6 !== 0 || day === weekdayOfDate(today),
    openTime,
    closeTime,
  }));
}

export function makeTeam(calendar: Calendar, users: UserIds): Rows {
  // Everybody in TEAM gets a row, those who left too. Joining dates move 20 days further back with
  // each place: Tom, at place 3 with 10 years, joined 3710 days ago. Phone numbers count from 100
  // and those of the next of kin from 150, which keeps them apart for up to 50 people.
  return {
    team_members: PEOPLE.map(([key, person], place) => ({
      id: memberId(key),
      ...inBusiness,
      user_id: users[emailOf(key)],
      role: person.role,
      role_id: person.role === 'owner' ? null : id('role', person.role),
      full_name: person.name,
      is_active: !person.hasLeft,
      email: emailOf(key),
      phone: `+44 7700 900${100 + place}`,
      address: { line1: person.street, city: 'Bristol', region: '', postalCode: 'BS5 9KO', country: 'GB' },
      next_of_kin_name: person.kin,
      next_of_kin_phone: `+44 7700 900${150 + place}`,
      joined_at: calendar.at(calendar.day(-365 * person.years - 20 * place), '09:00'),
      working_hours: isEngineer(key)
        ? workingHours(calendar.today, '08:00', '17:00')
        : workingHours(calendar.today, '08:30', '17:30'),
      share_location_enabled: isEngineer(key),
      mobile_tabs: key === 'sam' ? { tabs: ['dispatch', 'requests', 'jobs', 'customers'] } : null,
      calendar_feed_token: id('calendar', key),
    })),
    commission_rules: [
      { ...inBusiness, team_member_id: memberId('tom'), basis: 'collected', percent: 3, is_active: true },
      {
        ...inBusiness,
        team_member_id: memberId('priya'),
        basis: 'job_profit',
        percent: 7.5,
        is_active: true,
      },
    ],
    time_off_requests: LEAVE.map(({ who, days: [from, to], status, reason, hours, note }) => ({
      id: id('leave', who, from),
      ...inBusiness,
      team_member_id: memberId(who),
      start_date: calendar.workday(from),
      end_date: calendar.workday(to),
      start_time: hours?.[0],
      end_time: hours?.[1],
      reason,
      status,
      decision_note: note,
    })),
  };
}

function isEngineer(key: MemberKey): key is Engineer {
  // A plain includes would not accept a key of the wider type, hence the comparison one by one.
  return ENGINEERS.some((engineer) => engineer === key);
}
