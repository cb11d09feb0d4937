import type { MessageKey } from '@/i18n';
import { smsSegments } from '../sms-segments';
import {
  AUTOMATION_ACTIONS,
  AUTOMATION_EMAILS,
  AUTOMATION_TRIGGERS,
  type AutomationAction,
  type AutomationDelay,
  type AutomationEmail,
  type AutomationField,
  type AutomationSubject,
  type AutomationTrigger,
} from './automation-vocabulary';

export const MAX_AUTOMATION_ACTIONS = 12;
export const AUTOMATION_NAME_LIMIT = 80;
export const MAX_DELAY_MINUTES = 730 * 1440;
export const MAX_AUTOMATION_SMS_SEGMENTS = 3;

export interface AutomationStepConfig {
  teamMemberIds?: readonly string[] | null;
  /** How one member was stored before there could be several. */
  teamMemberId?: string | null;
  assignCount?: number | null;
  stageKey?: string | null;
  templateId?: string | null;
  emailTemplate?: string | null;
  title?: string | null;
  smsBody?: string | null;
}

export interface AutomationStep {
  type: string;
  config: AutomationStepConfig;
  delay: AutomationDelay;
}

export interface AutomationRule {
  name: string;
  trigger: string;
  actions: readonly AutomationStep[];
}

type KeyBelow<Group extends string, Key = MessageKey> = Key extends `${Group}.${infer Name}` ? Name : never;

export interface AutomationProblem {
  key: KeyBelow<'automations.problems'>;
  values?: Record<string, string | number>;
}

export function automationTriggerDefinition(key: string): AutomationTrigger | undefined {
  return AUTOMATION_TRIGGERS.find((trigger) => trigger.key === key);
}

export function automationActionDefinition(key: string): AutomationAction | undefined {
  return AUTOMATION_ACTIONS.find((action) => action.key === key);
}

/** The records that a step has to work on after the steps before it. */
export function subjectsAt(trigger: string, before: readonly { type: string }[]): AutomationSubject[] {
  const provided = before.flatMap((step) => automationActionDefinition(step.type)?.provides ?? []);
  return [...new Set([...(automationTriggerDefinition(trigger)?.provides ?? []), ...provided])];
}

const hasAll = (
  { requires }: { requires: readonly AutomationSubject[] },
  subjects: readonly AutomationSubject[],
) => requires.every((subject) => subjects.includes(subject));

export function actionIsAvailable(key: string, subjects: readonly AutomationSubject[]): boolean {
  const action = automationActionDefinition(key);
  return action !== undefined && hasAll(action, subjects);
}

export function availableActions(trigger: string, before: readonly { type: string }[]): AutomationAction[] {
  const subjects = subjectsAt(trigger, before);
  return AUTOMATION_ACTIONS.filter((action) => hasAll(action, subjects));
}

export function availableEmails(subjects: readonly AutomationSubject[]): AutomationEmail[] {
  return AUTOMATION_EMAILS.filter((email) => hasAll(email, subjects));
}

/** The members who may be assigned. */
export function assignmentPool({ teamMemberIds, teamMemberId }: AutomationStepConfig): string[] {
  if (teamMemberIds && teamMemberIds.length > 0) return [...teamMemberIds];
  return teamMemberId ? [teamMemberId] : [];
}

export function assignmentCount({ assignCount }: AutomationStepConfig): number {
  const count = Math.floor(assignCount ?? 1);
  return Number.isFinite(count) && count > 0 ? count : 1;
}

/** What keeps the automation from being saved, in the order in which a reader meets it. */
export function validateAutomationRule({ name, trigger, actions }: AutomationRule): AutomationProblem[] {
  const problems: AutomationProblem[] = [];
  const { length } = name.trim();
  if (length === 0) problems.push({ key: 'nameMissing' });
  if (length > AUTOMATION_NAME_LIMIT) {
    problems.push({ key: 'nameTooLong', values: { limit: AUTOMATION_NAME_LIMIT } });
  }
  if (!automationTriggerDefinition(trigger)) problems.push({ key: 'triggerMissing' });
  if (actions.length === 0) problems.push({ key: 'noSteps' });
  if (actions.length > MAX_AUTOMATION_ACTIONS) {
    problems.push({ key: 'tooManySteps', values: { limit: MAX_AUTOMATION_ACTIONS } });
  }
  const ofSteps = actions.flatMap((step, index) =>
    stepProblems(step, subjectsAt(trigger, actions.slice(0, index))).map(({ key, values }) => ({
      key,
      values: { position: index + 1, ...values },
    })),
  );
  return [...problems, ...ofSteps];
}

function stepProblems(step: AutomationStep, subjects: readonly AutomationSubject[]): AutomationProblem[] {
  const action = automationActionDefinition(step.type);
  if (!action) return [{ key: 'unknownStep' }];
  const problems: AutomationProblem[] = [];
  if (!hasAll(action, subjects)) {
    problems.push({ key: 'noSubject', values: { step: action.key, subject: action.requires[0] ?? '' } });
  }
  return [
    ...problems,
    ...(action.fields.includes('teamMemberPool') ? poolProblems(step.config) : []),
    ...action.fields
      .filter((field) => isUnset[field](step.config))
      .map((): AutomationProblem => ({ key: 'missingSetting', values: { step: action.key } })),
    ...messageProblems(step.config, subjects),
    ...delayProblems(step.delay, action),
  ];
}

const isBlank = (text?: string | null) => !text?.trim();

const isUnset: Record<AutomationField, (config: AutomationStepConfig) => boolean> = {
  // An empty pool has a message of its own.
  teamMemberPool: () => false,
  stageKey: (config) => !config.stageKey,
  checklistTemplateId: (config) => !config.templateId,
  safetyFormTemplateId: (config) => !config.templateId,
  emailTemplate: (config) => !config.emailTemplate,
  message: (config) => isBlank(config.title),
  smsBody: (config) => isBlank(config.smsBody),
};

function poolProblems(config: AutomationStepConfig): AutomationProblem[] {
  const available = assignmentPool(config).length;
  const wanted = assignmentCount(config);
  if (available === 0) return [{ key: 'noPool' }];
  if (wanted <= available) return [];
  return [{ key: available === 1 ? 'poolTooSmallOne' : 'poolTooSmall', values: { wanted, available } }];
}

function messageProblems(
  { smsBody, emailTemplate }: AutomationStepConfig,
  subjects: readonly AutomationSubject[],
): AutomationProblem[] {
  const problems: AutomationProblem[] = [];
  const segments = smsBody && !isBlank(smsBody) ? smsSegments(smsBody) : 0;
  if (segments > MAX_AUTOMATION_SMS_SEGMENTS) {
    problems.push({ key: 'smsTooLong', values: { segments, limit: MAX_AUTOMATION_SMS_SEGMENTS } });
  }
  if (!emailTemplate) return problems;
  const email = AUTOMATION_EMAILS.find(({ key }) => key === emailTemplate);
  if (!email) {
    problems.push({ key: 'emailUnknown' });
  } else if (!hasAll(email, subjects)) {
    problems.push({
      key: 'emailNeedsSubject',
      values: { email: email.key, subject: email.requires[0] ?? '' },
    });
  }
  return problems;
}

function delayProblems({ mode, minutes }: AutomationDelay, action: AutomationAction): AutomationProblem[] {
  if (mode === 'immediate') return [];
  const problems: AutomationProblem[] = [];
  if (minutes == null || !Number.isFinite(minutes) || minutes <= 0) problems.push({ key: 'delayNoLength' });
  else if (minutes > MAX_DELAY_MINUTES) problems.push({ key: 'delayTooLong' });
  if (mode === 'beforeScheduledStart' && !action.supportsScheduleDelay) {
    problems.push({ key: 'delayNotSchedulable' });
  }
  return problems;
}
