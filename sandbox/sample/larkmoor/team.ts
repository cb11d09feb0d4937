import { weekdayOfDate } from '@/rules';
import type { Calendar } from '../calendar';
import type { Rows, UserIds } from '../store';
import { id, inBusiness, type RoleKey } from './business';

interface Person {
  name: string;
  role: 'owner' | RoleKey;
  years: number;
  street: string;
  kin: string;
  hasLeft?: boolean;
}

export const TEAM = {
  helen: { name: 'Helen Marlowe', role: 'owner', years: 12, street: '3 Saddler’s Row', kin: 'Peter Marlowe' },
  joanne: { name: 'Joanne Pike', role: 'office_manager', years: 9, street: '21 Gorse Bank', kin: 'Ian Pike' },
  sam: { name: 'Sam Okoro', role: 'office', years: 2, street: '8a Tinker’s Yard', kin: 'Grace Okoro' },
  tom: {
    name: 'Tom Barlow',
    role: 'lead_technician',
    years: 10,
    street: '56 Plumtree Rise',
    kin: 'Sue Barlow',
  },
  priya: { name: 'Priya Nair', role: 'technician', years: 6, street: '14 Kettle Close', kin: 'Arun Nair' },
  callum: { name: 'Callum Reid', role: 'technician', years: 4, street: '2 Osier Walk', kin: 'Moira Reid' },
  ewa: { name: 'Ewa Lis', role: 'technician', years: 3, street: '39 Quarrel Street', kin: 'Jan Lis' },
  marcus: {
    name: 'Marcus Bright',
    role: 'technician',
    years: 2,
    street: '7 Fuller’s Hay',
    kin: 'Dawn Bright',
  },
  jamie: {
    name: 'Jamie Holt',
    role: 'apprentice',
    years: 1,
    street: '110 Larkfield Road',
    kin: 'Carol Holt',
  },
  derek: { name: 'Derek Stone', role: 'yard', years: 7, street: '5 Tinker’s Yard', kin: 'Ann Stone' },
  nigel: {
    name: 'Nigel Voss',
    role: 'technician',
    years: 8,
    street: '1 Fold Lane',
    kin: 'Ruth Voss',
    hasLeft: true,
  },
} satisfies Record<string, Person>;
export type MemberKey = keyof typeof TEAM;

const PEOPLE: [MemberKey, Person][] = Object.entries(TEAM) as [MemberKey, Person][];
export const MEMBERS = PEOPLE.flatMap(([key, person]) => (person.hasLeft ? [] : [key]));
export const ENGINEERS = ['tom', 'priya', 'callum', 'ewa', 'marcus'] as const satisfies MemberKey[];
export type Engineer = (typeof ENGINEERS)[number];

export const memberId = (key: MemberKey) => id('member', key);
export const emailOf = (key: MemberKey) => `${key}@larkmoor.example`;

interface Leave {
  who: MemberKey;
  /** Working days from today, both included. */
  days: [from: number, to: number];
  status: 'pending' | 'approved' | 'declined';
  reason: string;
  hours?: [from: string, to: string];
  note?: string;
}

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

export function isAway(who: MemberKey, workday: number): boolean {
  return LEAVE.some(
    ({ days: [from, to], ...leave }) =>
      leave.who === who && leave.status === 'approved' && from <= workday && workday <= to,
  );
}

/** Monday to Friday, and today when it is a weekend: somebody is always there to look at. */
function workingHours(today: string, openTime: string, closeTime: string) {
  return [0, 1, 2, 3, 4, 5, 6].map((day) => ({
    day,
    isOpen: day % 6 !== 0 || day === weekdayOfDate(today),
    openTime,
    closeTime,
  }));
}

export function makeTeam(calendar: Calendar, users: UserIds): Rows {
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
  return ENGINEERS.some((engineer) => engineer === key);
}
