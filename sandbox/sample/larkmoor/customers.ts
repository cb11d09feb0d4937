import type { Calendar } from '../calendar';
import { type Dice, makeDice } from '../seeded';
import type { Rows } from '../store';
import { id, inBusiness } from './business';
import { type Address, addressIn, DISTRICT_NAMES, type District, STREETS } from './places';

export interface Site {
  id: string;
  label: string;
  address: Address;
  notes?: string;
  customer: Customer;
}

export interface Customer {
  id: string;
  name: string;
  email: string;
  phone: string;
  since: string;
  sites: Site[];
  notes?: string;
  tags: string[];
}

interface Known {
  /** District and street; the first is the main address. */
  sites: [label: string, District, line1: string, notes?: string][];
  notes?: string;
  tags?: string[];
  isCompany?: boolean;
}

/** The customers of today's route and of the documents that people open first. */
const KNOWN = {
  'Grace Whitcombe': {
    sites: [
      ['Home', 'Redland', '14 Larkfield Road', 'Side gate is never locked. Boiler is in the utility room.'],
    ],
    notes: 'Always asks for Tom. Likes a text half an hour before.',
    tags: ['Care plan'],
  },
  'Oak House Dental Practice': {
    sites: [['Practice', 'Clifton', '2 Alderhay Road', 'Ask at reception. No drilling between 9 and 12.']],
    tags: ['Business'],
    isCompany: true,
  },
  'Edwin Farrow': { sites: [['Home', 'Clifton', '31 Candle Lane']] },
  'Ruth Penhallow': { sites: [['Home', 'Henleaze', '8 Hazelcombe Avenue', 'Dog is friendly but loud.']] },
  'Little Acorns Nursery': {
    sites: [
      ['Nursery', 'Westbury', '77 Upper Withy Road', 'Ring twice. Nobody goes in without signing the book.'],
    ],
    tags: ['Business'],
    isCompany: true,
  },
  'Harbour Lane Lettings': {
    sites: [
      ['Flat 1', 'Southville', 'Flat 1, 40 Wharfinger Road', 'Keys at the office, hook 12.'],
      ['Flat 3', 'Southville', 'Flat 3, 40 Wharfinger Road', 'Tenant works nights: not before 10.'],
      ['Flat 7', 'Southville', 'Flat 7, 40 Wharfinger Road'],
      ['Rookery Gardens', 'Bedminster', '19 Rookery Gardens'],
      ['Thimble Street', 'Bedminster', '5a Thimble Street', 'Meter is in the shop below.'],
      ['Gorse Bank', 'Knowle', '23 Gorse Bank'],
    ],
    notes: 'One invoice a month for everything. Records go to the office, never to the tenants.',
    tags: ['Landlord', 'Monthly invoice'],
    isCompany: true,
  },
  'Nadia Hussain-Cole': { sites: [['Home', 'Bedminster', '62 Marlpit Terrace']], tags: ['Care plan'] },
  'Walter Ames': {
    sites: [
      ['Home', 'Totterdown', '9 Drover’s Rise', 'Steep steps. Mr Ames is 84 and slow to the door: wait.'],
    ],
  },
  'Chloe Tremayne': { sites: [['Home', 'Knowle', '118 Coldharrow Lane']] },
  'Desmond Clarke-Hill': { sites: [['Home', 'Easton', '3 Kettle Close']] },
  'Imogen Sharrow': {
    sites: [['Home', 'St George', '45 Bellwether Street', 'Park in the lane behind the house.']],
  },
  'The Copper Kettle Café': {
    sites: [['Café', 'St George', '101 Larkfield Road', 'Back door, before the lunch trade.']],
    tags: ['Business'],
    isCompany: true,
  },
  'Bernard Quill': { sites: [['Home', 'Kingswood', '12 Saddler’s Row']] },
  'Yusuf Demir-Lane': { sites: [['Home', 'Bishopston', '27 Osier Walk', 'Baby sleeps at 10 and at 2.']] },
  'Harriet Vane-Moss': { sites: [['Home', 'Bishopston', '80 Plumtree Rise']], tags: ['Care plan'] },
  'St Bride’s Church Hall': {
    sites: [['Hall', 'Horfield', '1 Quarrel Street', 'Key from the warden at number 4.']],
    tags: ['Business'],
    isCompany: true,
  },
  'Oliver Stannard': { sites: [['Home', 'Horfield', '66 Alderhay Road']] },
  'Kershaw & Daughters Builders': {
    sites: [],
    notes: 'We meet on their sites.',
    tags: ['Trade'],
    isCompany: true,
  },
  'Mei-Lin Foster': { sites: [['Home', 'Brislington', '4 Fuller’s Hay']] },
  'Patrick Dunmore': { sites: [['Home', 'Brislington', '39 Marlpit Terrace']] },
  'Alder & Finch Lettings': {
    sites: [
      ['Tinker’s Yard 2', 'Hanham', '2 Tinker’s Yard'],
      ['Tinker’s Yard 6', 'Hanham', '6 Tinker’s Yard', 'Alarm code from the agent.'],
      ['Candle Lane', 'Brislington', '88 Candle Lane'],
      ['Upper Withy Road', 'Fishponds', '14 Upper Withy Road'],
    ],
    tags: ['Landlord'],
    isCompany: true,
  },
  'Sofia Almeida-Ross': { sites: [['Home', 'Hanham', '53 Gorse Bank']] },
  'George Tallis-Webb': { sites: [['Home', 'Hanham', '7 Rookery Gardens']] },
  'Anneke Brandt': {
    sites: [
      ['Home', 'Redland', '51 Bellwether Street'],
      ['Holiday flat', 'Clifton', 'Top floor, 6 Hazelcombe Avenue', 'Key safe by the door, code 4071.'],
    ],
    notes: 'Wants a heat pump in two years: keep the pipe runs wide.',
  },
} satisfies Record<string, Known>;
export type KnownCustomer = keyof typeof KNOWN;

const FIRST_NAMES = (
  'Abigail Adrian Aisha Barnaby Beatrix Callista Cedric Della Dominic Elspeth Farah Felix Gwen Hugo Isla ' +
  'Jerome Kamala Leonard Mabel Naveed Olwen Pearl Quentin Rosalind Selwyn Tamsin Ursula Vikram Winifred Zachary'
).split(' ');
const LAST_NAMES = (
  'Abbotsleigh Birchall Carrow Dellaway Eastmond Fennimore Garside Hollins Ibbotson Jessop Kellaway Lorimer ' +
  'Merriman Nettleton Oakshott Pargeter Quinnell Rusbridge Sallow Thackeridge Underhay Varley Wetherell Yardley'
).split(' ');
const OTHERS = 140;

/** Everybody whom the firm has worked for. The known ones come first, under their names. */
export function makeCustomers(calendar: Calendar): Customer[] {
  const dice = makeDice('customers');
  const everybody: [string, Known][] = [...Object.entries(KNOWN), ...makeOthers(dice)];
  return everybody.map(([name, person], place) => {
    const plainName = name.toLowerCase().normalize('NFD');
    const words = plainName.match(/[a-z]+/g) ?? [];
    const customer: Customer = {
      id: id('customer', name),
      name,
      email: person.isCompany ? `office@${words.join('')}.example` : `${words.join('.')}@mail.example`,
      // Numbers that are kept for stories: nobody answers them.
      phone: person.isCompany ? `+44 117 496 0${200 + place}` : `+44 7700 900${200 + place}`,
      since: calendar.at(calendar.day(-dice.between(60, 1500)), dice.between(540, 1020)),
      notes: person.notes,
      tags: person.tags ?? [],
      sites: [],
    };
    customer.sites = person.sites.map(([label, district, line1, notes]) => ({
      id: id('site', name, label),
      label,
      address: addressIn(district, line1, dice),
      notes,
      customer,
    }));
    return customer;
  });
}

export function findCustomer(customers: readonly Customer[], name: KnownCustomer): Customer {
  const customer = customers.find((candidate) => candidate.name === name);
  if (!customer) throw new Error(`There is no customer ${name}`);
  return customer;
}

function makeOthers(dice: Dice): [string, Known][] {
  return Array.from({ length: OTHERS }, (_, place) => {
    const first = FIRST_NAMES[place % FIRST_NAMES.length];
    const last = LAST_NAMES[(place * 7 + Math.floor(place / FIRST_NAMES.length)) % LAST_NAMES.length];
    const someSite = (label: string): Known['sites'][number] => [
      label,
      dice.pick(DISTRICT_NAMES),
      `${dice.between(2, 140)} ${dice.pick(STREETS)}`,
    ];
    const sites = dice.chance(12) ? [someSite('Home'), someSite('Let house')] : [someSite('Home')];
    return [`${first} ${last}`, { sites, tags: dice.chance(25) ? ['Care plan'] : [] }];
  });
}

/** Known by name alone: sent by other customers, and one who asked to be forgotten. */
function makeStrangers(calendar: Calendar) {
  const stranger = (name: string, place: number) => ({
    id: id('customer', name),
    ...inBusiness,
    full_name: name,
    phone: `+44 7700 900${400 + place}`,
    email: `${name.toLowerCase().replace(' ', '.')}@mail.example`,
  });
  return [
    {
      ...stranger('Lucinda Farthing', 0),
      notes: 'Thinking of a new bathroom in the spring.',
      referred_by_customer_id: id('customer', 'Grace Whitcombe'),
      created_at: calendar.ago(26 * 60),
    },
    {
      ...stranger('Magnus Pettifer', 1),
      notes: 'Bought the house next door, the boiler is 22 years old.',
      referred_by_customer_id: id('customer', 'Edwin Farrow'),
      created_at: calendar.ago(3 * 24 * 60),
    },
    {
      ...stranger('Silas Gone', 2),
      created_at: calendar.ago(400 * 24 * 60),
      deleted_at: calendar.ago(60 * 24 * 60),
    },
  ];
}

export function customerRows(calendar: Calendar, customers: readonly Customer[]): Rows {
  const rows = customers.map((customer) => ({
    id: customer.id,
    ...inBusiness,
    full_name: customer.name,
    email: customer.email,
    phone: customer.phone,
    notes: customer.notes,
    tags: customer.tags,
    created_at: customer.since,
  }));
  return {
    customers: [...rows, ...makeStrangers(calendar)],
    properties: customers.flatMap((customer) =>
      customer.sites.map(({ id, label, address, notes }, place) => ({
        id,
        customer_id: customer.id,
        label,
        address,
        notes,
        is_primary: place === 0,
      })),
    ),
  };
}
