/*
 * Sets out today's visits by hand, one list for each engineer and one for jobs that have a time
 * but nobody to go. It is data only: todaysVisits in visits.ts looks up the work, customer and
 * site, fills in what an entry leaves out and gives each visit its id. Other days are drawn by
 * dice, and these visits count there as work already had at a site. The record type asks for a
 * list for every engineer, even if it is empty.
 */
import type { Stage } from './business';
import type { KnownCustomer } from './customers';
import type { Engineer } from './team';
import type { WorkKey } from './works';

/**
 * An entry should say only what differs from the usual for its kind of work. Edwin Farrow's has no
 * title, text or notes, so he gets the work's title, its first wish and, as the visit is
 * completed, its first finding.
 */
interface TodaysVisit {
  /**
   * Both times are on today's date, and the end is taken as written, not worked out from the
   * length of the work. The start is also part of the job's id, so two entries in one list must
   * not begin at the same time.
   */
  time: [from: string, to: string];
  /**
   * Must be a key of WORKS, which supplies the items used and whatever wording is missing here.
   */
  work: WorkKey;
  /**
   * The same customer may come up several times, as the lettings agents do. The optional site
   * below is matched by its exact label, and a label that the customer lacks leaves the visit
   * without a site. With none given, the first site in the customer's list is taken.
   */
  customer: KnownCustomer;
  /** The customer's main address when absent. */
  site?: string;
  /**
   * Written by hand and not checked against the clock. It has effects elsewhere: a completed visit
   * gets a finding as its note and its items are booked as used, while one that waits for parts
   * has neither.
   */
  stage: Stage;
  /** In place of the usual ones for the work. */
  title?: string;
  /**
   * When this is absent but a title is given, the text becomes null, since the usual wish might
   * not fit the special title. Ruth Penhallow's cold radiators therefore don't get the line about
   * a bowl under the valve.
   */
  text?: string;
  /** The times are those between which the engineer arrives. */
  isWindow?: boolean;
  /**
   * These replace the usual finding and don't add to it. Without them, a visit that is not
   * completed has no notes at all.
   */
  notes?: string[];
}

/** Today's routes, each through one corner of the city. */
export const TODAY: Record<Engineer | 'nobody', TodaysVisit[]> = {
  tom: [
    {
      time: ['08:00', '09:00'],
      work: 'service',
      customer: 'Grace Whitcombe',
      stage: 'completed',
      text: 'Part of the care plan. She would like to know what a new boiler costs, hers is from 2009.',
    },
    { time: ['09:30', '10:45'], work: 'pressure', customer: 'Edwin Farrow', stage: 'completed' },
    {
      time: ['11:15', '12:45'],
      work: 'breakdown',
      customer: 'Oak House Dental Practice',
      stage: 'on_site',
      title: 'No hot water in the treatment rooms',
      text:
        'Two of three rooms have no hot water since yesterday evening, the kitchen has. They cannot sterilise ' +
        'without it and have moved the morning’s patients. The plant room is behind reception; the practice ' +
        'manager has the key and must be with you while you are in there. Last work on the system was the new ' +
        'pump in spring, photos are on that job.',
      notes: [
        'Mixing valve for rooms 2 and 3 is stuck shut. Bypassed for now so they can work this afternoon.',
        'Practice manager asked for the invoice to go to accounts, not to reception.',
      ],
    },
    {
      time: ['13:30', '15:00'],
      work: 'radiatorValve',
      customer: 'Ruth Penhallow',
      stage: 'scheduled',
      title: 'Three radiators stay cold upstairs',
    },
    {
      time: ['15:30', '16:15'],
      work: 'tap',
      customer: 'Little Acorns Nursery',
      stage: 'scheduled',
      title: 'Tap in the children’s washroom',
      text: 'After pick-up time only.',
    },
  ],
  priya: [
    { time: ['08:00', '08:45'], work: 'gasRecord', customer: 'Harbour Lane Lettings', stage: 'completed' },
    {
      time: ['08:50', '09:35'],
      work: 'gasRecord',
      customer: 'Harbour Lane Lettings',
      site: 'Flat 7',
      stage: 'completed',
    },
    {
      time: ['10:00', '10:45'],
      work: 'gasRecord',
      customer: 'Harbour Lane Lettings',
      site: 'Flat 3',
      stage: 'completed',
      notes: ['Hob has no flame guard on the left ring. Turned it off, label on, agent knows.'],
    },
    { time: ['11:15', '12:15'], work: 'service', customer: 'Nadia Hussain-Cole', stage: 'travelling' },
    {
      time: ['13:00', '14:00'],
      work: 'toilet',
      customer: 'Walter Ames',
      stage: 'scheduled',
      text: 'Upstairs bathroom. Please look at the dripping basin tap as well while you are there.',
    },
    {
      time: ['14:00', '16:00'],
      work: 'shower',
      customer: 'Chloe Tremayne',
      stage: 'scheduled',
      isWindow: true,
    },
  ],
  callum: [
    { time: ['08:00', '08:45'], work: 'sink', customer: 'The Copper Kettle Café', stage: 'completed' },
    {
      time: ['09:15', '13:15'],
      work: 'cylinder',
      customer: 'Imogen Sharrow',
      stage: 'on_site',
      notes: ['Old cylinder drained and out. Loft hatch is 58 cm, the new one just fits.'],
    },
    { time: ['14:00', '15:15'], work: 'immersion', customer: 'Desmond Clarke-Hill', stage: 'scheduled' },
    { time: ['15:45', '17:00'], work: 'outsideTap', customer: 'Bernard Quill', stage: 'scheduled' },
  ],
  ewa: [
    {
      time: ['08:00', '09:30'],
      work: 'breakdown',
      customer: 'Yusuf Demir-Lane',
      stage: 'waiting_parts',
      text: 'Baby in the house: first thing, please.',
      notes: ['Diverter valve has seized. Norrick has one tomorrow at seven. Lent them two heaters.'],
    },
    { time: ['10:00', '11:00'], work: 'service', customer: 'Harriet Vane-Moss', stage: 'completed' },
    {
      time: ['11:30', '12:30'],
      work: 'thermostat',
      customer: 'St Bride’s Church Hall',
      stage: 'on_site',
      title: 'Hall heating runs all night',
    },
    { time: ['13:15', '14:30'], work: 'stopcock', customer: 'Oliver Stannard', stage: 'scheduled' },
    {
      time: ['15:00', '16:00'],
      work: 'survey',
      customer: 'Kershaw & Daughters Builders',
      stage: 'scheduled',
      title: 'First fix: walk through the plans',
      text: 'Ring them at two, they will say which site they are on.',
    },
  ],
  marcus: [
    { time: ['08:00', '08:45'], work: 'gasRecord', customer: 'Alder & Finch Lettings', stage: 'completed' },
    {
      time: ['09:00', '10:00'],
      work: 'service',
      customer: 'Alder & Finch Lettings',
      site: 'Tinker’s Yard 6',
      stage: 'completed',
    },
    { time: ['10:30', '11:30'], work: 'sink', customer: 'Sofia Almeida-Ross', stage: 'completed' },
    { time: ['12:30', '13:30'], work: 'radiatorValve', customer: 'George Tallis-Webb', stage: 'scheduled' },
    { time: ['14:00', '15:15'], work: 'outsideTap', customer: 'Mei-Lin Foster', stage: 'scheduled' },
    { time: ['15:45', '16:45'], work: 'service', customer: 'Patrick Dunmore', stage: 'scheduled' },
  ],
  nobody: [
    {
      time: ['14:00', '15:00'],
      work: 'sink',
      customer: 'Anneke Brandt',
      site: 'Holiday flat',
      stage: 'scheduled',
      title: 'Water coming through the kitchen ceiling',
      text: 'Guests are in the flat. Water is off, bucket is under it. Somebody has to go today.',
    },
    { time: ['16:00', '16:45'], work: 'toilet', customer: 'Bernard Quill', stage: 'scheduled' },
  ],
};
