/*
 * Builds the rows for the work recorded on two jobs of a sample firm, one finished and one still
 * running, with the services, materials, warehouse and templates behind them. The caller brings
 * the function that makes ids, the business and the places of both jobs. Rows refer to each other
 * by making the same id again from the same names, so nothing is looked up. The checklist and the
 * safety form are each defined once, and `fillIn` makes both the template and the jobs' copies
 * from that definition.
 */
import { addMinutes } from '@/rules';
import type { Calendar } from './calendar';
import { fillIn } from './larkmoor/forms';
import { signature } from './pictures';
import type { Rows } from './store';

const ticked = { checked: true } as const;
/**
 * Serves the template and both jobs, so a changed item shows in all three. The last two items have
 * no answer here.
 */
const CHECKLIST: Parameters<typeof fillIn>[0] = [
  { type: 'checkbox', label: 'Abgasweg von außen geprüft', answer: ticked },
  { type: 'checkbox', label: 'Brenner und Wärmetauscher gereinigt', answer: ticked },
  { type: 'input', label: 'Gasfließdruck', inputLabel: 'mbar', answer: { inputValue: '20,4' } },
  { type: 'select', label: 'Heizungswasser', options: ['Klar', 'Trüb', 'Schwarz: Spülung anbieten'] },
  { type: 'textarea', label: 'Hinweise für die nächste Wartung', inputLabel: 'Ersatzteile, Zugang …' },
];
/**
 * Two words in here are references: 'height' in `showWhen` has to be the id of the yes-or-no
 * field, and 'drawing' has to be a key of the `answers` that makeHoltmarkWork passes along.
 */
const SAFETY_FORM: Parameters<typeof fillIn>[0] = [
  { type: 'checkbox', label: 'Flucht- und Rettungswege sind frei', required: true, answer: ticked },
  {
    id: 'height',
    type: 'yesno',
    label: 'Arbeiten über zwei Meter Höhe',
    required: true,
    answer: { yesNoValue: 'yes' },
  },
  {
    type: 'select',
    label: 'Aufstiegshilfe',
    options: ['Trittleiter', 'Gesicherte Anlegeleiter', 'Fahrgerüst'],
    required: true,
    showWhen: { fieldId: 'height', equals: 'yes' },
    answer: { selectValue: 'Trittleiter' },
  },
  {
    type: 'textarea',
    label: 'Getroffene Schutzmaßnahmen',
    answer: {
      inputValue:
        'Strom am Verteiler abgeschaltet und gegen Wiedereinschalten gesichert, Gashahn geschlossen.',
    },
  },
  { type: 'signature', label: 'Unterschrift des Monteurs', required: true, answer: 'drawing' },
];

/**
 * The place in the list makes the id. The finished job uses service 1, the Heizungswartung, and
 * repeats its price of 129, so a new order or price has to be carried over there.
 */
const SERVICES = [
  { name: 'Arbeitsstunde Monteur', category: 'Arbeitszeit', default_price: 72, pricing_unit: 'hourly' },
  { name: 'Heizungswartung', category: 'Wartung', default_price: 129, pricing_unit: 'fixed' },
  { name: 'Anfahrtspauschale Hamburg', category: 'Anfahrt', default_price: 25, pricing_unit: 'fixed' },
] as const;
/**
 * The place makes the id here too: the finished job uses material 0 at its unit cost of 14.8. Each
 * quantity is written twice, on the material and on its stock in the one warehouse, so that the
 * two agree.
 */
const MATERIALS = [
  {
    name: 'Zündelektrode mit Dichtung',
    unit: 'Stück',
    unit_cost: 14.8,
    retail_price: 26.5,
    quantity_on_hand: 6,
  },
  {
    name: 'Thermostatventil, Eckform 1/2 Zoll',
    unit: 'Stück',
    unit_cost: 11.2,
    retail_price: 19.9,
    quantity_on_hand: 14,
  },
  { name: 'Kupferrohr 15 mm', unit: 'm', unit_cost: 4.1, retail_price: 7.2, quantity_on_hand: 32.5 },
];

/** The firm whose jobs these are: `id` makes its ids, the places are those of its job list. */
interface Firm {
  /**
   * Has to give the same id for the same names: id('warehouse') is called for the warehouse and
   * again for every stock row.
   */
  id: (...name: (string | number)[]) => string;
  /**
   * Spread into the rows that carry a business. The services and materials used name only their
   * job.
   */
  inBusiness: { business_id: string };
  finishedJob: number;
  runningJob: number;
  /**
   * The name of a team member, exactly as the member's id was made from it: it leads the hours to
   * that member and is also what the signature is drawn from.
   */
  engineer: string;
}

/** What the German firm has to record on its jobs, and has recorded. */
export function makeHoltmarkWork(calendar: Calendar, firm: Firm): Rows {
  const { id, inBusiness } = firm;
  const [finished, running] = [id('job', firm.finishedJob), id('job', firm.runningJob)];
  const drawing = { signatureData: signature(firm.engineer) };
  // Before half past seven the start would still lie ahead, so it becomes two hours ago. At 06:00
  // that is 04:00, and the 85 minutes of work end at 05:25.
  const begun = calendar.past(calendar.at(calendar.today, '07:30'), 120);
  const answers = {
    drawing,
    photo: { photoStoragePath: '' },
    place: { gpsLat: 0, gpsLng: 0, gpsAccuracy: 0 },
  };

  // A job's checklist and safety form add the job's id to the name, which keeps them apart from
  // the template that has the bare name. `fillIn` gets 0 for the templates, the full length for
  // the finished job, and 1 or 2 for the running one.
  return {
    services: SERVICES.map((service, place) => ({ id: id('service', place), ...inBusiness, ...service })),
    warehouses: [{ id: id('warehouse'), ...inBusiness, name: 'Lager Barmbek', is_default: true }],
    materials: MATERIALS.map((material, place) => ({
      id: id('material', place),
      ...inBusiness,
      ...material,
    })),
    material_stock_locations: MATERIALS.map(({ quantity_on_hand }, place) => ({
      ...inBusiness,
      warehouse_id: id('warehouse'),
      material_id: id('material', place),
      quantity_on_hand,
    })),
    checklist_templates: [
      { id: id('checklist'), ...inBusiness, name: 'Heizungswartung', items: fillIn(CHECKLIST, 0) },
    ],
    safety_form_templates: [
      {
        id: id('safety form'),
        ...inBusiness,
        name: 'Gefährdungsbeurteilung',
        fields: fillIn(SAFETY_FORM, 0),
      },
    ],
    job_checklists: [finished, running].map((job_id) => ({
      id: id('checklist', job_id),
      ...inBusiness,
      job_id,
      name: 'Heizungswartung',
      items: fillIn(CHECKLIST, job_id === finished ? CHECKLIST.length : 1),
    })),
    job_safety_forms: [finished, running].map((job_id) => ({
      id: id('safety form', job_id),
      ...inBusiness,
      job_id,
      name: 'Gefährdungsbeurteilung',
      fields: fillIn(SAFETY_FORM, job_id === finished ? SAFETY_FORM.length : 2, answers),
    })),
    job_services_used: [
      { id: id('used'), job_id: finished, service_id: id('service', 1), quantity: 1, unit_price_at_use: 129 },
    ],
    job_materials_used: [
      {
        id: id('used material'),
        job_id: finished,
        material_id: id('material', 0),
        quantity: 1,
        unit_cost_at_use: 14.8,
      },
    ],
    job_expenses: [
      { id: id('expense'), ...inBusiness, job_id: running, description: 'Parkschein', amount: 4.5 },
    ],
    time_entries: [
      {
        id: id('hours'),
        ...inBusiness,
        team_member_id: id('member', firm.engineer),
        job_id: finished,
        entry_type: 'work',
        clock_in: begun,
        clock_out: addMinutes(begun, 85),
      },
    ],
  };
}
