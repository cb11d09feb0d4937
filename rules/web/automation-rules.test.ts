import { expect, test } from 'vitest';
import {
  type AutomationStep,
  type AutomationStepConfig,
  availableActions,
  validateAutomationRule,
} from './automation-rules';
import { AUTOMATION_PRESETS, type AutomationDelay } from './automation-vocabulary';

const step = (
  type: string,
  config: AutomationStepConfig = {},
  delay: AutomationDelay = { mode: 'immediate' },
): AutomationStep => ({ type, config, delay });

const problems = (trigger: string, actions: AutomationStep[], name = 'Rule') =>
  validateAutomationRule({ name, trigger, actions }).map(({ key, values = {} }) =>
    `${key} ${Object.values(values).join(' ')}`.trim(),
  );

const invoice = step('create_invoice_from_job');
const assign = (config: AutomationStepConfig) => step('assign_team_member', config);
const notify = (mode: AutomationDelay['mode'], minutes?: number) =>
  step('notify_team', { title: 'Look' }, { mode, minutes });
const text = (length: number) => step('text_customer', { smsBody: 'a'.repeat(length) });

test.each<[string, AutomationStep[], string[]]>([
  ['job_created', Array(13).fill(invoice), ['tooManySteps 12']],
  ['moon_rises', [], ['triggerMissing', 'noSteps']],
  ['job_created', [step('sing')], ['unknownStep 1']],
  ['invoice_paid', [invoice], ['noSubject 1 create_invoice_from_job job']],
  [
    'job_created',
    [step('email_customer', { emailTemplate: 'invoice_sent' })],
    ['emailNeedsSubject 1 invoice_sent invoice'],
  ],
  ['job_created', [invoice, step('email_customer', { emailTemplate: 'invoice_sent' })], []],
  ['job_created', [step('email_customer', { emailTemplate: 'poem' })], ['emailUnknown 1']],
  ['estimate_approved', [step('create_job_from_estimate'), assign({ teamMemberId: 'a' })], []],
  ['job_created', [assign({ teamMemberIds: ['a', 'b'], assignCount: 3 })], ['poolTooSmall 1 3 2']],
  ['job_created', [assign({ teamMemberId: 'a', assignCount: 2 })], ['poolTooSmallOne 1 2 1']],
  ['job_created', [assign({ teamMemberId: 'a', assignCount: 0 })], []],
  ['job_created', [text(459), text(460)], ['smsTooLong 2 4 3']],
  ['job_created', [notify('beforeScheduledStart', 60)], ['delayNotSchedulable 1']],
  ['job_created', [notify('beforeScheduledStart', 0)], ['delayNoLength 1', 'delayNotSchedulable 1']],
  ['job_created', [notify('after', 1_051_200), notify('after', 1_051_201)], ['delayTooLong 2']],
  ['job_created', [step('notify_team', { title: ' ' })], ['missingSetting 1 notify_team']],
])('an automation on %s with %j has the problems %j', (trigger, actions, expected) => {
  expect(problems(trigger, actions)).toEqual(expected);
});

test('a name is needed and has a limit', () => {
  expect(problems('job_created', [invoice], '  ')).toEqual(['nameMissing']);
  expect(problems('job_created', [invoice], ` ${'a'.repeat(80)} `)).toEqual([]);
  expect(problems('job_created', [invoice], 'a'.repeat(81))).toEqual(['nameTooLong 80']);
});

test('a recipe lacks nothing but its settings', () => {
  const missing = AUTOMATION_PRESETS.map(({ trigger, steps }) =>
    problems(
      trigger,
      steps.map(({ type, delay }) => step(type, {}, delay)),
    ).map((problem) => problem.slice(0, problem.indexOf(' ') + 2)),
  );
  expect(missing).toEqual([
    ['noPool 2', 'missingSetting 3', 'missingSetting 4', 'missingSetting 5'],
    ['missingSetting 1'],
    [],
    ['missingSetting 1', 'missingSetting 2'],
    ['missingSetting 1'],
  ]);
});

test('only steps that find their record are offered', () => {
  const keys = availableActions('customer_created', []).map(({ key }) => key);
  expect(keys).toEqual(['notify_team', 'email_customer', 'text_customer']);
});
