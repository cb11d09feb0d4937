/*
 * Describes each kind of work the firm does: how long it takes, how often it comes up, what it
 * uses and the usual wording around it. Planned routes draw from this table by weight and length,
 * while today's and the waiting jobs name an entry by its key. Once a visit is finished, the items
 * listed here become its used services, materials and products. A change to one entry therefore
 * reaches the routes, the wording and the costs together.
 */
import type { Scene } from '../pictures';
import { type CatalogueItem, material, product, service } from './catalogue';
import type { ChecklistKey, SafetyFormKey } from './forms';

/** A kind of work as it comes up again and again. */
export interface Work {
  /**
   * The job's title on drawn routes, and on today's visits that bring none of their own. Waiting
   * jobs always have their own.
   */
  title: string;
  /**
   * Decides whether the work still fits into a day: planRoute takes it only if it ends by 17:00.
   * With a start at 08:00, anything above 540 would never be drawn. It also sets the end of a
   * waiting job's slot, but not that of today's visits, whose times are written out.
   */
  minutes: number;
  /** How often it comes up, against the others. */
  weight: number;
  /**
   * What one job uses up, with the quantity as the second argument: half an hour of labour for a
   * breakdown, four metres of pipe22 for a cylinder. Each item may appear once only, since
   * makeUsage forms the row's id from the job and the item; raise the quantity instead of
   * repeating it.
   */
  items: CatalogueItem[];
  /**
   * Left out where the work has none, as for a breakdown. The three long jobs, cylinder, boiler
   * and flush, share 'leaving'.
   */
  checklist?: ChecklistKey;
  /**
   * Set for three kinds only: the gas record has its own form, and the cylinder and the boiler
   * share the risk assessment.
   */
  form?: SafetyFormKey;
  /** Before and after. */
  photos?: [Scene, Scene];
  /** What the office wrote down; a job has one of these, or none. */
  wishes: string[];
  /** What the engineers write afterwards. */
  findings: string[];
}

/**
 * These objects are used as they are and compared by identity: planRoute looks for them in a
 * site's had, and makeUsage finds boiler jobs with ===. A copy of an entry would pass for another
 * kind of work. The weights add up to 119, of which the annual service holds 20. Every entry needs
 * at least one wish and one finding, because routes pick from both lists. The check with satisfies
 * keeps the exact keys for WorkKey, but also the narrow type of each entry, so code that reads
 * optional fields treats it as a Work first.
 */
export const WORKS = {
  service: {
    title: 'Annual boiler service',
    minutes: 60,
    weight: 20,
    items: [service('boilerService'), material('seal')],
    checklist: 'boilerService',
    photos: ['newBoiler', 'newBoiler'],
    wishes: [
      'Boiler is in the airing cupboard.',
      'Part of the care plan. Mention the carbon monoxide alarm.',
    ],
    findings: [
      'Serviced, all readings within limits. Next one due in twelve months.',
      'Serviced. Pressure was low, topped up to 1.4 bar. Alarm is from 2014, customer will think about a new one.',
    ],
  },
  gasRecord: {
    title: 'Landlord gas safety record',
    minutes: 45,
    weight: 14,
    items: [service('gasRecord')],
    form: 'gasSafety',
    photos: ['meter', 'newBoiler'],
    wishes: ['Tenant knows. Record goes to the agent by e-mail.', 'Boiler and hob.'],
    findings: ['Two appliances tested, both safe. Record sent to the agent.'],
  },
  breakdown: {
    title: 'No heating or hot water',
    minutes: 90,
    weight: 9,
    items: [service('callOut'), service('labour', 0.5), material('electrode')],
    photos: ['oldBoiler', 'oldBoiler'],
    wishes: [
      'Boiler shows a fault light and locks out after a few seconds. They have an electric heater for tonight.',
      'Third time this year. Look at the whole system, not only the boiler: they are losing patience.',
    ],
    findings: ['Ignition electrode worn. Changed it, ten clean starts in a row.'],
  },
  pressure: {
    title: 'Boiler keeps losing pressure',
    minutes: 75,
    weight: 6,
    items: [service('callOut'), material('vessel')],
    photos: ['oldBoiler', 'oldBoiler'],
    wishes: ['They top it up every other day.'],
    findings: ['Expansion vessel had no air left. New one fitted, system refilled and bled.'],
  },
  radiatorValve: {
    title: 'Leaking radiator valve',
    minutes: 60,
    weight: 9,
    items: [service('callOut'), material('trv'), material('lockshield')],
    photos: ['leak', 'radiator'],
    wishes: ['Bowl under it for now.', 'Hall radiator, new carpet: take dust sheets.'],
    findings: ['Both valves changed, joint dry after an hour. Carpet had dried out already.'],
  },
  radiators: {
    title: 'Two new radiators',
    minutes: 180,
    weight: 4,
    items: [
      service('fitRadiator', 2),
      material('trv', 2),
      material('lockshield', 2),
      material('pipe15', 3),
      material('inhibitor'),
      product('radiator', 2),
    ],
    photos: ['leak', 'radiator'],
    wishes: [
      'Front room and back bedroom. Pipes come up through the floor, so the new ones must be as wide.',
    ],
    findings: ['Old radiators taken to the yard for scrap. System balanced.'],
  },
  cylinder: {
    title: 'Hot water cylinder change',
    minutes: 240,
    weight: 3,
    items: [
      service('fitCylinder'),
      service('mate', 4),
      material('pipe22', 4),
      material('isolator', 2),
      product('cylinder'),
    ],
    checklist: 'leaving',
    form: 'riskAssessment',
    photos: ['oldBoiler', 'cylinder'],
    wishes: ['Old copper cylinder weeps at the bottom joint. Loft hatch is narrow, measure first.'],
    findings: ['Cylinder in, commissioned and signed off. Showed the customer the two valves.'],
  },
  newBoiler: {
    title: 'New combi boiler',
    minutes: 420,
    weight: 3,
    items: [
      service('fitBoiler'),
      service('mate', 6),
      material('pipe22', 6),
      material('pipe15', 4),
      material('filter'),
      material('inhibitor'),
      product('combi'),
      product('thermostat'),
    ],
    checklist: 'leaving',
    form: 'riskAssessment',
    photos: ['oldBoiler', 'newBoiler'],
    wishes: [
      'Same place as the old one. Flue goes straight out. Customer works from home, so water off after ten.',
    ],
    findings: ['Commissioned and registered. Left the manual and the warranty card in the kitchen drawer.'],
  },
  flush: {
    title: 'Power flush',
    minutes: 300,
    weight: 3,
    items: [service('flush'), material('cleaner', 2), material('inhibitor', 2)],
    checklist: 'leaving',
    photos: ['leak', 'radiator'],
    wishes: ['Nine radiators, three of them cold at the bottom.'],
    findings: ['Water ran black for two hours, clear at the end. All nine are hot now.'],
  },
  tap: {
    title: 'New kitchen tap',
    minutes: 45,
    weight: 6,
    items: [service('fitTap'), material('flexi', 2), material('isolator', 2), product('kitchenTap')],
    photos: ['sink', 'sink'],
    wishes: ['They have bought the tap themselves? Ask before using ours.'],
    findings: ['Fitted our tap, theirs was for low pressure.'],
  },
  sink: {
    title: 'Leak under the kitchen sink',
    minutes: 60,
    weight: 8,
    items: [service('callOut'), material('flexi'), material('waste')],
    photos: ['sink', 'sink'],
    wishes: ['Water off at the stopcock until we come.', 'Cupboard floor is swollen.'],
    findings: ['Trap was cracked. Changed it and one hose.'],
  },
  toilet: {
    title: 'Toilet won’t stop filling',
    minutes: 45,
    weight: 7,
    items: [service('callOut'), material('fillValve')],
    wishes: ['Upstairs bathroom.'],
    findings: ['New fill valve, level set.'],
  },
  shower: {
    title: 'Shower goes cold',
    minutes: 90,
    weight: 5,
    items: [service('callOut'), service('labour', 0.5), material('cartridge')],
    wishes: ['Runs warm for two minutes, then cold. The taps are fine.'],
    findings: ['Cartridge was full of lime. New one in, steady at 41 degrees.'],
  },
  thermostat: {
    title: 'Room thermostat to replace',
    minutes: 60,
    weight: 5,
    items: [service('callOut'), product('thermostat')],
    wishes: ['Old one only works when you knock on it.'],
    findings: ['Paired with the boiler, heating times set with the customer.'],
  },
  outsideTap: {
    title: 'Outside tap',
    minutes: 75,
    weight: 4,
    items: [service('fitTap'), material('pipe15', 3), material('isolator'), product('outsideTap')],
    wishes: ['On the kitchen wall, left of the back door.'],
    findings: ['Done, with a drain valve inside for the winter.'],
  },
  stopcock: {
    title: 'Stopcock won’t turn',
    minutes: 75,
    weight: 4,
    items: [service('callOut'), material('stopcock'), material('pipe15')],
    wishes: ['Street valve is under the flower pot by the gate.'],
    findings: ['Replaced. The one in the street works too.'],
  },
  immersion: {
    title: 'Immersion heater trips the fuse',
    minutes: 75,
    weight: 4,
    items: [service('callOut'), material('element')],
    photos: ['cylinder', 'cylinder'],
    wishes: ['Fuse goes as soon as it is switched on.'],
    findings: ['Element was open. New one heats up fine, drawing 12.6 amps.'],
  },
  survey: {
    title: 'Visit for a quote',
    minutes: 45,
    weight: 5,
    items: [service('survey')],
    photos: ['oldBoiler', 'cylinder'],
    wishes: ['Wants a bathroom instead of the box room.', 'Thinking of a new boiler before the winter.'],
    findings: ['Measured up and took photos. Quote goes out tomorrow.'],
  },
} satisfies Record<string, Work>;
/**
 * A misspelt work in TODAY or WAITING fails to compile thanks to this union. Some keys are also
 * named directly in code: gasRecord and survey in visits.ts, newBoiler in usage.ts. Those carry
 * rules of their own, so a new entry of a similar kind doesn't get them by itself.
 */
export type WorkKey = keyof typeof WORKS;
