/*
 * Puts together all the rows of one sample firm, by table: its founding, customers and their
 * sites, jobs, invoices, an estimate and a chat. The lists at the top are tied together by place:
 * a job names its customer by index, and the ids are made from the same index. Days are counted in
 * working days from the calendar's today, so the jobs lie around the day the sandbox is started.
 * What was recorded on two of the jobs comes from makeHoltmarkWork.
 */
import { addMinutes, type WorkflowStage } from '@/rules';
import type { Calendar } from './calendar';
import { makeHoltmarkWork } from './holtmark-work';
import { draftInvoice, type Line, sentInvoice } from './sales';
import { namedId } from './seeded';
import { foundFirm } from './small-firm';
import type { Rows, UserIds } from './store';

/** A small firm in Hamburg: the app in German, and a neighbour whose data nobody else may see. */
const id = (...name: (string | number)[]) => namedId('holtmark', ...name);
/**
 * foundFirm is handed `id` and not this value, so both sides have to use the same names for the
 * business, the workflow and the members.
 */
const BUSINESS = id('business');
const inBusiness = { business_id: BUSINESS };

/**
 * The calendar given to makeHoltmark has to be made for this zone too, or the jobs' times would
 * shift against the business's own clocks.
 */
export const HOLTMARK_ZONE = 'Europe/Berlin';
/**
 * The name makes the member's id and the email finds the account in `users`, so other rows should
 * take both from here and not spell them out.
 */
export const JUTTA = { name: 'Jutta Brandis', email: 'jutta@holtmark.example' };
export const EMRE = { name: 'Emre Kaplan', email: 'emre@holtmark.example' };

/**
 * The fourth column of JOBS holds these keys. It is typed as a plain string, so the compiler won't
 * notice a key that doesn't exist.
 */
const STAGES = [
  { key: 'scheduled', label: 'Geplant', order: 1, color: '#475569' },
  { key: 'travelling', label: 'Unterwegs', order: 2, color: '#2563eb' },
  { key: 'on_site', label: 'Vor Ort', order: 3, color: '#d97706' },
  { key: 'completed', label: 'Erledigt', order: 4, color: '#16a34a', isTerminal: true },
] satisfies WorkflowStage[];

/**
 * Add new customers at the end. The place makes the ids of customer and site, and jobs, invoices
 * and the estimate refer to it.
 */
const CUSTOMERS: [name: string, line1: string, postalCode: string, lat: number, lng: number][] = [
  ['Wiebke Petersen-Holm', 'Lerchenstieg 14', '22081', 53.5745, 10.0392],
  ['Hausverwaltung Alsterbogen', 'Kranichweg 3', '22087', 53.5633, 10.0281],
  ['Café Zimt & Kupfer', 'Töpferhof 9', '20259', 53.5726, 9.9549],
  ['Torben Lindqvist', 'Am Weidenkamp 27', '22303', 53.5869, 10.0125],
  ['Familie Öztan', 'Birkengrund 5a', '22305', 53.5921, 10.0388],
];

/** The customer by place in the list, the working day counted from today, and what is to be done. */
const JOBS: [
  customer: number,
  day: number,
  time: string,
  stage: string,
  title: string,
  text: string | null,
][] = [
  [3, -6, '08:00', 'completed', 'Heizkörper in zwei Zimmern getauscht', null],
  [2, -2, '07:00', 'completed', 'Spülbecken verstopft', 'Vor der Öffnung um neun.'],
  [0, 0, '07:30', 'completed', 'Heizungswartung', 'Der Schlüssel liegt beim Nachbarn.'],
  [
    1,
    0,
    '09:30',
    'on_site',
    'Therme ohne Warmwasser',
    'Wohnung 12, dritter Stock. Die Mieterin ist bis 13 Uhr da.',
  ],
  [4, 0, '13:00', 'scheduled', 'Tropfender Wasserhahn', null],
  [2, 0, '15:00', 'scheduled', 'Angebot für eine zweite Spüle', 'Frau Zimmer ist ab drei Uhr da.'],
  [1, 1, '08:00', 'scheduled', 'Zähler ablesen, acht Wohnungen', 'Liste hängt im Keller.'],
  [0, 4, '10:00', 'scheduled', 'Neues Thermostat', null],
];

/**
 * The rate and the id are those of the row in business_tax_rates below; change them together.
 */
const TAX = { taxable: true, taxRate: 0.19, taxRateId: id('tax') };
/**
 * Comes to 2 × 189 + 5 × 72 = 738 before tax and 878.22 with 19 %. The paid invoice and the
 * estimate share these lines.
 */
const RADIATORS: Line[] = [
  { description: 'Heizkörper mit Ventil', quantity: 2, unitPrice: 189, ...TAX },
  { description: 'Arbeitszeit', quantity: 5, unitPrice: 72, ...TAX },
];
/**
 * 119 before tax, 141.61 with it; used by the open invoice and by the draft.
 */
const DRAIN: Line[] = [
  { description: 'Abfluss gereinigt, mit Anfahrt', quantity: 1, unitPrice: 119, ...TAX },
];

export function makeHoltmark(calendar: Calendar, users: UserIds): Rows {
  // Counts working days: on a Friday, 1 is Monday; on a Monday, -2 is the Thursday before.
  const at = (day: number, time: string) => calendar.at(calendar.workday(day), time);
  // `job` and `customer` are places in the lists and have to fit each other: job 0 belongs to
  // customer 3. The invoice dates from 16:00 on the day of its job, or from five minutes ago when
  // that hour is still to come.
  const toInvoice = (number: number, job: number, customer: number, line_items: Line[]) => ({
    id: id('invoice', number),
    ...inBusiness,
    number,
    customer_id: id('customer', customer),
    job_id: id('job', job),
    line_items,
    created_at: calendar.past(at(JOBS[job]?.[1] ?? 0, '16:00')),
  });
  // Pays the whole total, so nothing is left owing. The delay is in minutes, 2880 for two days,
  // and job 0 lies at least eight calendar days back, which leaves room for it.
  const paid = sentInvoice(toInvoice(118, 0, 3, RADIATORS), calendar, (total) => [
    { kind: 'payment', amount: total, method: 'bank_transfer', after: 2 * 24 * 60 },
  ]);
  // No payments, so this one stays open, and only those of `paid` are stored below.
  const open = sentInvoice(toInvoice(119, 1, 2, DRAIN), calendar, () => []);

  // Spreading replaces a table's rows and doesn't join them, so foundFirm, makeHoltmarkWork and
  // the tables written here must not share a name. The places passed as `finishedJob` and
  // `runningJob` have to match the stages in JOBS: 2 is 'completed' and 3 is 'on_site', the job
  // that the note is about as well.
  return {
    ...foundFirm(
      {
        id,
        business: {
          name: 'Holtmark Haustechnik',
          primary_color: '#1d4ed8',
          background_color: '#0f172a',
          language: 'de',
          currency: 'EUR',
          timezone: HOLTMARK_ZONE,
          vat_registered: true,
        },
        stages: STAGES,
        roleName: 'Monteur',
        owner: JUTTA,
        technician: EMRE,
        joinedAt: at(-200, '08:00'),
      },
      users,
    ),
    business_tax_rates: [
      { id: id('tax'), ...inBusiness, name: 'Regelsatz 19 %', rate: 0.19, is_default: true },
    ],
    customers: CUSTOMERS.map(([name], place) => ({
      id: id('customer', place),
      ...inBusiness,
      full_name: name,
      phone: `+49 40 66969 ${100 + place}`,
      email: `kunde${place + 1}@post.example`,
      created_at: at(-90 - place, '10:00'),
    })),
    properties: CUSTOMERS.map(([, line1, postalCode, lat, lng], place) => ({
      id: id('site', place),
      customer_id: id('customer', place),
      is_primary: true,
      address: { line1, postalCode, lat, lng, city: 'Hamburg', region: '', country: 'DE' },
    })),
    jobs: JOBS.map(([customer, day, time, stage, title, text], place) => ({
      id: id('job', place),
      ...inBusiness,
      number: 301 + place,
      title,
      description: text,
      trade_config_id: id('workflow'),
      workflow_stage_key: stage,
      scheduled_start: at(day, time),
      scheduled_end: addMinutes(at(day, time), 90),
      customer_id: id('customer', customer),
      property_id: id('site', customer),
      assigned_team_member_ids: [id('member', EMRE.name)],
      created_at: calendar.past(at(day - 5, '11:00'), 100 - place),
    })),
    job_notes: [
      {
        id: id('note'),
        ...inBusiness,
        job_id: id('job', 3),
        author_id: users[EMRE.email],
        author_name: EMRE.name,
        body: 'Zündelektrode verschlissen, Ersatz liegt im Wagen.',
        created_at: calendar.ago(12),
      },
    ],
    ...makeHoltmarkWork(calendar, {
      id,
      inBusiness,
      finishedJob: 2,
      runningJob: 3,
      engineer: EMRE.name,
    }),
    estimates: [
      {
        id: id('estimate'),
        ...inBusiness,
        customer_id: id('customer', 4),
        status: 'sent',
        line_items: RADIATORS,
        discount: 0,
        tax_rate: 0,
        created_at: at(-3, '14:00'),
        expires_at: at(20, '23:59'),
      },
    ],
    invoices: [paid.invoice, open.invoice, draftInvoice(toInvoice(120, 2, 0, DRAIN))],
    invoice_payments: paid.payments,
    chat_channels: [{ id: id('chat'), ...inBusiness, type: 'direct' }],
    chat_channel_members: [JUTTA, EMRE].map(({ name }) => ({
      channel_id: id('chat'),
      team_member_id: id('member', name),
      last_read_at: calendar.ago(60),
    })),
    chat_messages: [
      {
        id: id('message'),
        channel_id: id('chat'),
        sender_id: id('member', JUTTA.name),
        body: 'Kannst du nach der Therme bei Familie Öztan vorbeifahren?',
        created_at: calendar.ago(25),
      },
    ],
  };
}
