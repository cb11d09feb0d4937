/**
 * Static tables that describe automations: the events that start one, the steps it can take, the
 * emails it can send and some ready-made presets. Subjects tie them together: a trigger provides
 * some, actions and emails require some, and an action may provide more for the steps behind it.
 * Presets refer to triggers and actions by plain string keys, so a renamed key has to be changed
 * in each table by hand.
 */
export type AutomationSubject = 'job' | 'estimate' | 'invoice' | 'customer';

export interface AutomationTrigger {
  key: string;
  provides: readonly AutomationSubject[];
  /** Can be narrowed to one stage. */
  stageFilter?: true;
}

export type AutomationField =
  | 'teamMemberPool'
  | 'stageKey'
  | 'checklistTemplateId'
  | 'safetyFormTemplateId'
  | 'message'
  | 'emailTemplate'
  | 'smsBody';

export interface AutomationAction {
  key: string;
  /**
   * Every subject listed is needed at once; an empty list, as for notify_team, asks for none.
   */
  requires: readonly AutomationSubject[];
  /**
   * What the step adds for later ones: estimate_approved provides no job, but
   * create_job_from_estimate does, and assign_team_member needs it.
   */
  provides?: readonly AutomationSubject[];
  fields: readonly AutomationField[];
  /** Can run a set time before the job's appointment. */
  supportsScheduleDelay?: true;
}

export interface AutomationEmail {
  key: string;
  requires: readonly AutomationSubject[];
}

export interface AutomationDelay {
  mode: 'immediate' | 'after' | 'beforeScheduledStart';
  /**
   * Goes with the two modes that wait and is left out for "immediate"; 1440 is one day, 2880 two.
   */
  minutes?: number | null;
}

export interface AutomationPreset {
  key: string;
  trigger: string;
  /**
   * A stage is set only in presets whose trigger carries stageFilter; the others leave this empty.
   */
  triggerConfig: { toStage?: string };
  /**
   * Order counts, since a step may require what an earlier one provides.
   */
  steps: readonly { type: string; delay: AutomationDelay }[];
}

export const AUTOMATION_TRIGGERS: readonly AutomationTrigger[] = [
  { key: 'estimate_approved', provides: ['estimate', 'customer'] },
  { key: 'job_created', provides: ['job', 'customer'] },
  { key: 'job_stage_changed', provides: ['job', 'customer'], stageFilter: true },
  { key: 'invoice_paid', provides: ['invoice', 'customer'] },
  { key: 'invoice_overdue', provides: ['invoice', 'customer'] },
  { key: 'customer_created', provides: ['customer'] },
];

export const AUTOMATION_ACTIONS: readonly AutomationAction[] = [
  { key: 'create_job_from_estimate', requires: ['estimate'], provides: ['job'], fields: [] },
  { key: 'assign_team_member', requires: ['job'], fields: ['teamMemberPool'], supportsScheduleDelay: true },
  { key: 'set_job_stage', requires: ['job'], fields: ['stageKey'], supportsScheduleDelay: true },
  {
    key: 'attach_checklist',
    requires: ['job'],
    fields: ['checklistTemplateId'],
    supportsScheduleDelay: true,
  },
  {
    key: 'attach_safety_form',
    requires: ['job'],
    fields: ['safetyFormTemplateId'],
    supportsScheduleDelay: true,
  },
  { key: 'notify_assigned', requires: ['job'], fields: ['message'], supportsScheduleDelay: true },
  { key: 'notify_team', requires: [], fields: ['message'] },
  { key: 'email_customer', requires: ['customer'], fields: ['emailTemplate'], supportsScheduleDelay: true },
  { key: 'text_customer', requires: ['customer'], fields: ['smsBody'], supportsScheduleDelay: true },
  {
    key: 'create_invoice_from_job',
    requires: ['job'],
    provides: ['invoice'],
    fields: [],
    supportsScheduleDelay: true,
  },
];

/**
 * These needs come on top of those of email_customer, which asks only for a customer. After
 * customer_created, for example, just review_request and portal_link have all they require.
 */
export const AUTOMATION_EMAILS: readonly AutomationEmail[] = [
  { key: 'appointment_confirmed', requires: ['job'] },
  { key: 'appointment_reminder', requires: ['job'] },
  { key: 'job_completed', requires: ['job'] },
  { key: 'review_request', requires: ['customer'] },
  { key: 'invoice_sent', requires: ['invoice'] },
  { key: 'invoice_reminder', requires: ['invoice'] },
  { key: 'payment_received', requires: ['invoice'] },
  { key: 'portal_link', requires: ['customer'] },
];

/**
 * One object shared by many preset steps, so changing it in place would change all of them.
 */
const immediate: AutomationDelay = { mode: 'immediate' };

/** Recipes to start from; their steps' settings are still to be filled in. */
export const AUTOMATION_PRESETS: readonly AutomationPreset[] = [
  {
    key: 'approved_quote_to_booked_job',
    trigger: 'estimate_approved',
    triggerConfig: {},
    steps: [
      { type: 'create_job_from_estimate', delay: immediate },
      { type: 'assign_team_member', delay: immediate },
      { type: 'email_customer', delay: immediate },
      { type: 'attach_checklist', delay: immediate },
      { type: 'notify_assigned', delay: immediate },
    ],
  },
  {
    key: 'day_before_reminder',
    trigger: 'job_created',
    triggerConfig: {},
    steps: [{ type: 'email_customer', delay: { mode: 'beforeScheduledStart', minutes: 1440 } }],
  },
  {
    key: 'invoice_on_completion',
    trigger: 'job_stage_changed',
    triggerConfig: { toStage: 'completed' },
    steps: [{ type: 'create_invoice_from_job', delay: immediate }],
  },
  {
    key: 'chase_overdue',
    trigger: 'invoice_overdue',
    triggerConfig: {},
    steps: [
      { type: 'email_customer', delay: immediate },
      { type: 'notify_team', delay: immediate },
    ],
  },
  {
    key: 'ask_for_a_review',
    trigger: 'job_stage_changed',
    triggerConfig: { toStage: 'completed' },
    steps: [{ type: 'email_customer', delay: { mode: 'after', minutes: 2880 } }],
  },
];
