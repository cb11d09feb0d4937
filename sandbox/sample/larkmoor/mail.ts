/*
 * Builds the mailbox: the labels, the messages, and the rows that tie a message to its label. All
 * of it comes from the two tables LABELS and MAILS, with the calendar turning ages in minutes into
 * times. A message and its label row meet only through ids that are worked out twice from the same
 * parts, so nothing has to be looked up between the three lists. Customers are found by name,
 * while strangers bring their own name and address.
 */
import type { Calendar } from '../calendar';
import type { Rows } from '../store';
import { id, inBusiness } from './business';
import { type Customer, findCustomer, type KnownCustomer } from './customers';

const OURS = 'office@larkmoor.example';
const HOUR = 60;
/**
 * Ages are in minutes, so a day is 24 * 60 = 1440.
 */
const DAY = 24 * HOUR;

/**
 * The key goes into the label's id and is what a mail names; the pair holds the name and colour of
 * the row. Renaming a key therefore changes the id, rewording the name does not.
 */
const LABELS = {
  urgent: ['Urgent', '#b91c1c'],
  quote: ['Quote', '#1d4ed8'],
  money: ['Money', '#15803d'],
} as const;

interface Mail {
  /** A customer, or somebody whom the mailbox does not know. */
  with: KnownCustomer | { name: string; email: string };
  /**
   * Also the only thing that tells one mail's id from another's, so no two mails may have the same
   * age. A reply needs a smaller number than the mail it answers: 4 * DAY - 90 is 5670, an hour
   * and a half after the one at 5760.
   */
  minutesAgo: number;
  subject: string;
  body: string;
  /**
   * Swaps the two ends of the mail: ours becomes the sender and the other side the recipient. Left
   * out, the mail is inbound.
   */
  sent?: boolean;
  /**
   * Left out, the mail counts as read at the minute it came in, which also holds for sent ones.
   */
  isNew?: boolean;
  isStarred?: boolean;
  isDeleted?: boolean;
  /**
   * One label at most, although the rows would allow several for a message.
   */
  label?: keyof typeof LABELS;
  /**
   * Put together from the parts of the job's id, because makeMail is given no visits to search. It
   * has to use the same words in the same order as the job itself.
   */
  job_id?: string;
}

const MAILS: Mail[] = [
  {
    with: 'Anneke Brandt',
    minutesAgo: 48,
    subject: 'Water through the ceiling!',
    body: 'Hello,\n\nthe guests in the holiday flat say that water drips through the kitchen ceiling. I have asked them to turn the tap in the hall off. Can somebody come today? The key safe code is the same.\n\nAnneke',
    isNew: true,
    label: 'urgent',
    job_id: id('job', 'today', 'nobody', '14:00'),
  },
  {
    with: { name: 'Lucinda Farthing', email: 'lucinda.farthing@mail.example' },
    minutesAgo: 2 * HOUR,
    subject: 'New bathroom',
    body: 'Good morning,\n\nGrace Whitcombe gave me your name. We would like a walk-in shower instead of the bath. The room is 1.9 by 2.4 metres, on the first floor. When could you have a look? Evenings are best.\n\nKind regards\nLucinda Farthing\n22 Osier Walk, Redland',
    isNew: true,
    label: 'quote',
  },
  {
    with: { name: 'Norrick Boilers', email: 'orders@norrick.example' },
    minutesAgo: 3 * HOUR,
    subject: 'Your order is ready to collect',
    body: '2 × Diverter valve NB-2040. The counter opens at 7.',
    isNew: true,
  },
  {
    with: 'Harbour Lane Lettings',
    minutesAgo: 7 * HOUR,
    subject: 'Gas records for Wharfinger Road',
    body: 'Hi Sam,\n\ncould you send all three in one e-mail when Priya is through? The insurer asks for them by Friday.\n\nThanks\nMina',
    isStarred: true,
  },
  {
    with: 'Oak House Dental Practice',
    minutesAgo: DAY,
    subject: 'Re: Your estimate',
    body: 'Signed and on its way. Please plan the work for a Saturday.',
    label: 'quote',
  },
  {
    with: 'Oak House Dental Practice',
    minutesAgo: 2 * DAY,
    subject: 'Your estimate',
    body: 'Dear practice team,\n\nhere is the price for the new cylinder, with the work outside opening hours as you asked. You can sign it on the page behind the link.\n\nSam Okoro\nLarkmoor Heating & Plumbing',
    sent: true,
  },
  {
    with: 'Walter Ames',
    minutesAgo: 2 * DAY + 200,
    subject: 'My bill',
    body: 'Dear Sirs, I have paid the bill at the bank today. The young lady was very kind and even took her shoes off. W. Ames',
    label: 'money',
  },
  {
    with: 'Kershaw & Daughters Builders',
    minutesAgo: 4 * DAY,
    subject: 'Plots 3 to 6',
    body: 'Drawings attached. Walls go up in three weeks, we need you on the ground floor before that. Who do I talk to on site?',
  },
  {
    with: 'Kershaw & Daughters Builders',
    minutesAgo: 4 * DAY - 90,
    subject: 'Re: Plots 3 to 6',
    body: 'Ewa will come and walk through the plans with you. She rings before.',
    sent: true,
  },
  {
    with: { name: 'Cheap Vans Today', email: 'deals@vans.example' },
    minutesAgo: 5 * DAY,
    subject: 'You have been chosen',
    body: 'Lease a van for less than a cup of coffee a day!',
    isDeleted: true,
  },
  {
    with: 'Chloe Tremayne',
    minutesAgo: 6 * DAY,
    subject: 'Thank you',
    body: 'The tap works and the kitchen was cleaner than before. I have left you a review.',
    isStarred: true,
  },
];

export function makeMail(calendar: Calendar, customers: readonly Customer[]): Rows {
  // Called for the message and again for its label row; both must get the same id or the label
  // hangs on nothing.
  const mailId = ({ minutesAgo }: Mail) => id('mail', minutesAgo);
  return {
    email_labels: Object.entries(LABELS).map(([key, [name, color]]) => ({
      id: id('label', key),
      ...inBusiness,
      name,
      color,
    })),
    email_messages: MAILS.map((mail) => {
      // A plain string is a customer's name and leads to the full record. A stranger's object has
      // no id, so customer_id stays undefined for that mail.
      const other: { id?: string; name: string; email: string } =
        typeof mail.with === 'string' ? findCustomer(customers, mail.with) : mail.with;
      // One moment serves as received, read, starred and deleted, so none of these can come before
      // the mail arrived.
      const at = calendar.ago(mail.minutesAgo);
      return {
        id: mailId(mail),
        ...inBusiness,
        customer_id: other.id,
        direction: mail.sent ? 'outbound' : 'inbound',
        from_address: mail.sent ? OURS : other.email,
        from_name: mail.sent ? 'Larkmoor Heating & Plumbing' : other.name,
        to_address: mail.sent ? other.email : OURS,
        subject: mail.subject,
        body: mail.body,
        received_at: at,
        read_at: mail.isNew ? null : at,
        starred_at: mail.isStarred ? at : null,
        deleted_at: mail.isDeleted ? at : null,
        job_id: mail.job_id,
      };
    }),
    email_message_labels: MAILS.flatMap((mail) =>
      mail.label ? { email_message_id: mailId(mail), label_id: id('label', mail.label) } : [],
    ),
  };
}
