/*
 * Builds the notifications and the support tickets with their messages. Fixed notices are joined
 * by ones worked out from the visits of the next workday, and both then go through the same step,
 * which spreads a notice over its recipients and swaps each member for a user. Tickets and
 * messages come from one nested table and share ids made from the subject. Times are kept as ages
 * until the calendar turns them into moments.
 */
import { formatJobSlot } from '@/rules';
import type { Calendar } from '../calendar';
import type { Rows, UserIds } from '../store';
import { id, inBusiness, ZONE } from './business';
import { ENGINEERS, emailOf, type MemberKey, memberId } from './team';
import type { Visit } from './visits';

interface Notice {
  /**
   * Each member named here gets a row of their own, with its own id and read mark.
   */
  to: MemberKey[];
  type: string;
  title: string;
  body: string | null;
  link: string | null;
  /**
   * Minutes, like HOUR and DAY below.
   */
  minutesAgo: number;
  /**
   * Read means opened 15 minutes after it came, so a read notice has to be older than that or it
   * would be opened in the future.
   */
  isRead?: boolean;
}

const HOUR = 60;
const DAY = 24 * HOUR;
const OFFICE: MemberKey[] = ['helen', 'joanne', 'sam'];

/**
 * Member, title and link make up the id of a row. Two entries here for the same member therefore
 * need a different title or link; the two about overdue invoices differ in both.
 */
const NOTICES: Notice[] = [
  {
    to: OFFICE,
    type: 'booking_request',
    title: 'New booking request',
    body: 'Chloe Tremayne — Kitchen tap',
    link: `/jobs/${id('job', 'waiting', 'Kitchen tap')}`,
    minutesAgo: HOUR,
  },
  {
    to: OFFICE,
    type: 'issue_report',
    title: 'A customer reported a fault',
    body: 'Nadia Hussain-Cole',
    link: '/requests',
    minutesAgo: 3 * HOUR,
  },
  {
    to: ['helen', 'joanne'],
    type: 'estimate_approved',
    title: 'An estimate was approved',
    body: 'Signed by Dr M. Castellane',
    link: '/estimates',
    minutesAgo: DAY + 90,
  },
  {
    to: ['helen', 'joanne'],
    type: 'time_off',
    title: 'Time off to approve',
    body: 'Ewa Lis asked for a week',
    link: `/team/${memberId('ewa')}`,
    minutesAgo: 2 * DAY,
  },
  {
    to: ['helen', 'joanne'],
    type: 'invoice_overdue',
    title: '3 invoices are now overdue',
    body: '3 invoices just passed their due date.',
    link: '/invoices',
    minutesAgo: 3 * DAY,
    isRead: true,
  },
  {
    to: ['helen', 'joanne'],
    type: 'invoice_overdue',
    title: 'An invoice is overdue',
    body: 'Kershaw & Daughters Builders',
    link: `/invoices/${id('invoice', 'Kershaw & Daughters Builders')}`,
    minutesAgo: 4 * DAY,
  },
  {
    to: ['helen'],
    type: 'chat_message',
    title: 'Joanne Pike',
    body: 'The bank wants the figures for March again. I will send them tonight.',
    link: `/chat/${id('chat', 'helen and joanne')}`,
    minutesAgo: 9 * HOUR,
  },
  {
    to: ['tom'],
    type: 'job_rescheduled',
    title: 'A job on your schedule moved',
    body: 'Tap in the children’s washroom — now after pick-up time',
    link: `/jobs/${id('job', 'today', 'tom', '15:30')}`,
    minutesAgo: 5 * HOUR,
  },
  {
    to: ['callum'],
    type: 'time_off',
    title: 'Time off declined',
    body: 'Marcus is off those days. The week after is free.',
    link: `/team/${memberId('callum')}`,
    minutesAgo: 4 * DAY,
    isRead: true,
  },
];

/**
 * Messages stand in the order they were written, as sender type, name and text. The first goes out
 * with the ticket and each next one three hours later, so a ticket must be old enough to hold them
 * all. The subject is the key of the ticket's id and has to be unique.
 */
const SUPPORT = [
  {
    subject: 'Card reader asks for its code every morning',
    status: 'open',
    daysAgo: 2,
    messages: [
      [
        'business',
        'Helen Marlowe',
        'Tom has to type the reader’s code again every morning. Can we make it remember?',
      ],
      [
        'admin',
        'Support',
        'It forgets the code when it is switched off overnight. Leave it on its charger instead.',
      ],
    ],
  },
  {
    subject: 'Two customers with the same name',
    status: 'closed',
    daysAgo: 34,
    messages: [
      ['business', 'Joanne Pike', 'We have one customer twice. How do I put them together?'],
      ['admin', 'Support', 'Move the jobs to one of them, then delete the other. Nothing is lost.'],
      ['business', 'Joanne Pike', 'That worked, thank you.'],
    ],
  },
] as const;

/** What the service has told everybody, and what it was asked. */
export function makeNews(calendar: Calendar, visits: readonly Visit[], users: UserIds): Rows {
  // The place counts within one engineer's visits and starts again for the next. It spaces the
  // notices nine hours apart, at 20, 560 and 1100 minutes ago, and from the third on they count as
  // read. The slot has passed the filter by then; the empty string after ?? is there for the type.
  const assigned = ENGINEERS.flatMap((engineer) =>
    visits
      .filter(({ crew, slot }) => crew.includes(engineer) && slot?.workday === 1)
      .map(
        (visit, place): Notice => ({
          to: visit.crew,
          type: 'job_assigned',
          title: "You've been assigned to a job",
          body: `${visit.title} — ${formatJobSlot(visit.slot?.start ?? '', ZONE, 'en')}`,
          link: `/jobs/${visit.id}`,
          minutesAgo: 20 + 9 * HOUR * place,
          isRead: place > 1,
        }),
      ),
  );
  // In the tickets further down, an open one was last read by the business when it was opened, so
  // the answer that came three hours later is still new to it. With 2 days that means read 2880
  // minutes ago and answered 2700 minutes ago. A closed one was last read a day ago.
  return {
    notifications: [...NOTICES, ...assigned].flatMap(({ to, minutesAgo, isRead, ...notice }) =>
      to.flatMap((member) => {
        // Notifications belong to users, not to team members, and the e-mail address is the bridge
        // between them. A member without a user gets no row, while the others on the same notice
        // still do.
        const user_id = users[emailOf(member)];
        if (!user_id) return [];
        return {
          id: id('notice', member, notice.title, notice.link ?? ''),
          ...inBusiness,
          ...notice,
          user_id,
          created_at: calendar.ago(minutesAgo),
          read_at: isRead ? calendar.ago(minutesAgo - 15) : null,
        };
      }),
    ),
    support_tickets: SUPPORT.map(({ subject, status, daysAgo }) => ({
      id: id('ticket', subject),
      ...inBusiness,
      subject,
      status,
      created_at: calendar.ago(daysAgo * DAY),
      business_last_read_at: status === 'open' ? calendar.ago(daysAgo * DAY) : calendar.ago(DAY),
    })),
    support_ticket_messages: SUPPORT.flatMap(({ subject, daysAgo, messages }) =>
      messages.map(([sender_type, sender_name, body], place) => ({
        id: id('ticket', subject, place),
        ticket_id: id('ticket', subject),
        sender_type,
        sender_name,
        body,
        created_at: calendar.ago(daysAgo * DAY - place * 3 * HOUR),
      })),
    ),
  };
}
