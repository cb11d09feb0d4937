/*
 * Defines the questions of the checklists and safety forms together with the answers a finished
 * job gives to them. The same definitions serve twice: templates holds them without answers, and
 * fillIn makes a job's copy with as many answers as the job has got to. A job's copy holds its own
 * questions and no link to the template. Answers that differ from job to job stand here as a word,
 * which fillIn exchanges for the value it is handed.
 */
import type { Rows } from '../store';
import { id, inBusiness } from './business';

/** A type and not an interface: only those fit a JSON column. */
type Question = {
  /**
   * Unique within a form, since showWhen refers to it.
   */
  id: string;
  type: 'checkbox' | 'input' | 'textarea' | 'yesno' | 'select' | 'signature' | 'photo' | 'gps';
  label: string;
  inputLabel?: string;
  options?: string[];
  required?: boolean;
  /**
   * The question is shown when the one with this id has this answer. The id must be one that is
   * written out in the same form, because the numbered ones shift when a question is inserted.
   */
  showWhen?: { fieldId: string; equals: string };
};
/**
 * The key goes with the type of the question: checked for a checkbox, yesNoValue for yesno,
 * selectValue for select and inputValue for input.
 */
type Answer = { checked: true } | { yesNoValue: string } | { selectValue: string } | { inputValue: string };

/** The answer is fixed, or made for the job: its signature, its photo, its place. */
interface Asked extends Omit<Question, 'id'> {
  /**
   * Needed where another question refers to this one; otherwise fillIn numbers it by its place.
   */
  id?: string;
  /**
   * A plain word is looked up among the answers of the job, an object is used as it is. Left out,
   * the question stays open even on a finished job.
   */
  answer?: Answer | 'drawing' | 'photo' | 'place';
}

/**
 * The keys must be the same words that Asked allows as an answer, because fillIn uses the word as
 * the key.
 */
interface AnswersOfJob {
  drawing: { signatureData: string };
  photo: { photoStoragePath: string };
  place: { gpsLat: number; gpsLng: number; gpsAccuracy: number };
}

/**
 * Without as const the type would widen to boolean and no longer fit the Answer that demands true.
 */
const ticked = { checked: true } as const;
const yes = { yesNoValue: 'yes' };
const no = { yesNoValue: 'no' };
const wrote = (inputValue: string) => ({ inputValue });
/**
 * Has to repeat one of the question's options word for word; the type doesn't check that.
 */
const chose = (selectValue: string) => ({ selectValue });

/**
 * With satisfies the questions are checked against Asked while the object keeps its exact keys,
 * from which ChecklistKey is made. A type annotation of Record would reduce that to any string.
 */
export const CHECKLISTS = {
  boilerService: {
    name: 'Boiler service',
    questions: [
      { type: 'checkbox', label: 'Flue looked at from outside', answer: ticked },
      { type: 'checkbox', label: 'Burner and heat exchanger cleaned', answer: ticked },
      { type: 'checkbox', label: 'Condensate trap emptied', answer: ticked },
      { type: 'input', label: 'Gas pressure', inputLabel: 'mbar', answer: wrote('20.4') },
      { type: 'input', label: 'Carbon monoxide in the flue gas', inputLabel: 'ppm', answer: wrote('38') },
      {
        type: 'select',
        label: 'System water',
        options: ['Clear', 'Cloudy', 'Black: offer a flush'],
        answer: chose('Clear'),
      },
      { type: 'yesno', label: 'Carbon monoxide alarm works', answer: yes },
      { type: 'textarea', label: 'Anything for next year', inputLabel: 'Parts, access …' },
    ],
  },
  leaving: {
    name: 'Before you leave',
    questions: [
      { type: 'checkbox', label: 'No drips after ten minutes under pressure', answer: ticked },
      { type: 'checkbox', label: 'Old parts and packaging in the van', answer: ticked },
      { type: 'checkbox', label: 'Floor swept, dust sheets taken', answer: ticked },
      { type: 'yesno', label: 'Customer shown how it works', answer: yes },
    ],
  },
  van: {
    name: 'Van on Monday morning',
    questions: [
      { type: 'checkbox', label: 'Tyres, lights and oil', answer: ticked },
      { type: 'checkbox', label: 'First-aid kit complete', answer: ticked },
      { type: 'yesno', label: 'Fire extinguisher in date', answer: yes },
      { type: 'input', label: 'Mileage', answer: wrote('41220') },
    ],
  },
} satisfies Record<string, { name: string; questions: Asked[] }>;
export type ChecklistKey = keyof typeof CHECKLISTS;

/**
 * Questions that depend on another follow its fixed answer: 'defect' is answered no, so its two
 * follow-ups have no answer, while 'height' is answered yes and its follow-up has one. Change one
 * and the other must change too.
 */
export const SAFETY_FORMS = {
  gasSafety: {
    name: 'Gas safety record',
    questions: [
      { type: 'yesno', label: 'Let in by the tenant', required: true, answer: yes },
      {
        type: 'input',
        label: 'Appliances tested',
        inputLabel: 'How many',
        required: true,
        answer: wrote('2'),
      },
      { type: 'yesno', label: 'Tightness test passed', required: true, answer: yes },
      {
        type: 'select',
        label: 'Ventilation',
        options: ['Enough', 'Not enough', 'Not needed'],
        required: true,
        answer: chose('Enough'),
      },
      { id: 'defect', type: 'yesno', label: 'Any appliance unsafe', required: true, answer: no },
      {
        type: 'textarea',
        label: 'What is wrong with it, and what did you do',
        required: true,
        showWhen: { fieldId: 'defect', equals: 'yes' },
      },
      {
        type: 'photo',
        label: 'Photo of the warning label',
        showWhen: { fieldId: 'defect', equals: 'yes' },
      },
      { type: 'photo', label: 'Photo of the boiler’s data plate', answer: 'photo' },
      { type: 'gps', label: 'Where the test was made', answer: 'place' },
      { type: 'signature', label: 'Engineer’s signature', required: true, answer: 'drawing' },
    ],
  },
  riskAssessment: {
    name: 'Risk assessment',
    questions: [
      { type: 'checkbox', label: 'Way in and out is clear', required: true, answer: ticked },
      { type: 'yesno', label: 'Anybody else working here', answer: no },
      { id: 'height', type: 'yesno', label: 'Work above two metres', required: true, answer: yes },
      {
        type: 'select',
        label: 'How you get up there',
        options: ['Step ladder', 'Ladder, tied', 'Tower'],
        required: true,
        showWhen: { fieldId: 'height', equals: 'yes' },
        answer: chose('Step ladder'),
      },
      { type: 'yesno', label: 'Old lagging that could be asbestos', required: true, answer: no },
      { type: 'signature', label: 'Signature', required: true, answer: 'drawing' },
    ],
  },
} satisfies Record<string, { name: string; questions: Asked[] }>;
export type SafetyFormKey = keyof typeof SAFETY_FORMS;

/** The first questions are answered, the rest still open. */
export function fillIn(asked: readonly Asked[], answered: number, ofJob?: AnswersOfJob) {
  // Takes the answer out of the question, so that the prepared answer doesn't end up in the row of
  // a form that is still open.
  return asked.map(({ answer, ...question }, place) => {
    // Without ofJob a word yields undefined, and the question simply stays open.
    const given = typeof answer === 'string' ? ofJob?.[answer] : answer;
    // The question comes after the numbered id, so an id of its own wins: the fifth gas safety
    // question is 'defect', and its neighbours are q4 and q6. With 3 answered, places 0 to 2 get
    // their answer; from there on the spread of false adds nothing.
    return { id: `q${place + 1}`, ...question, ...(place < answered && given) };
  });
}

/**
 * Made once when the module loads, as it needs neither calendar nor visits. With 0 answered, no
 * question carries an answer.
 */
export const templates: Rows = {
  checklist_templates: Object.entries(CHECKLISTS).map(([key, { name, questions }]) => ({
    id: id('checklist', key),
    ...inBusiness,
    name,
    items: fillIn(questions, 0),
  })),
  safety_form_templates: Object.entries(SAFETY_FORMS).map(([key, { name, questions }]) => ({
    id: id('safety form', key),
    ...inBusiness,
    name,
    fields: fillIn(questions, 0),
  })),
};
