import { expect, test } from 'vitest';
import {
  actionTiming,
  chooseAvailableMembers,
  describeDelay,
  describeMinutes,
  triggerMatches,
} from './automation-runs';
import type { AutomationDelay } from './automation-vocabulary';

const at = (day: number, hour: string) => `2027-03-0${day}T${hour}:00.000Z`;

test.each<[AutomationDelay, string | null, string, string | null, boolean?]>([
  [{ mode: 'immediate', minutes: 30 }, null, at(1, '09:00'), at(1, '09:00'), false],
  [{ mode: 'after', minutes: 30 }, null, at(1, '09:00'), at(1, '09:30'), false],
  [{ mode: 'after', minutes: -30 }, null, at(1, '09:00'), at(1, '09:00'), false],
  [{ mode: 'beforeScheduledStart', minutes: 1440 }, at(2, '10:00'), at(1, '09:00'), at(1, '10:00'), false],
  [{ mode: 'beforeScheduledStart', minutes: 1440 }, at(2, '10:00'), at(1, '11:00'), at(1, '11:00'), true],
  [{ mode: 'beforeScheduledStart', minutes: 1440 }, null, at(1, '09:00'), null],
])(
  'a step with %j for an appointment at %s, met at %s, is due at %s',
  (delay, start, now, dueAt, ranLate) => {
    expect(actionTiming(delay, now, start, now)).toEqual(dueAt && { dueAt, ranLate });
  },
);

test.each([
  [0, 'minutes', 0],
  [1, 'oneMinute', 1],
  [60, 'oneHour', 1],
  [61, 'hours', 1],
  [90, 'hours', 1.5],
  [1500, 'hours', 25],
  [1440, 'oneDay', 1],
  [2880, 'days', 2],
])('%i minutes read as %s (%f)', (minutes, key, count) => {
  expect(describeMinutes(minutes)).toEqual({ key, values: { count } });
  const delay = { key: 'before', values: { lengthKey: key, count } };
  expect(describeDelay({ mode: 'beforeScheduledStart', minutes })).toEqual(delay);
});

const ada = { name: 'Ada', workload: 3 };
const ben = { name: 'Ben', workload: 1 };
const cleo = { name: 'Cleo', workload: 1, unavailableReason: 'time off' };

test.each([
  [[ada, ben, cleo], 2, [ben, ada], 'assignedAll', { names: 'Ben, Ada' }],
  [[ada, ben, cleo], 3, [ben, ada], 'assignedSome', { wanted: 3, got: 2, candidates: 3, names: 'Ben, Ada' }],
  [[ada, { ...ben, workload: 3 }], 0.5, [ada], 'assignedAll', { names: 'Ada' }],
  [[cleo], 1, [], 'nobodyFree', { reasons: 'Cleo (time off)' }],
  [[], 1, [], 'nobodyToChooseFrom', undefined],
])('of %j, %f wanted', (candidates, count, chosen, key, values) => {
  const outcome = chooseAvailableMembers(candidates, count);
  expect(outcome).toEqual({ chosen, detail: { key: `errors.automations.${key}`, values } });
});

test('a trigger set to a stage waits for it', () => {
  expect(triggerMatches({ toStage: 'completed' }, { toStage: 'invoiced' })).toBe(false);
  expect(triggerMatches({ toStage: 'completed' }, { toStage: 'completed' })).toBe(true);
  expect(triggerMatches({}, { toStage: 'invoiced' })).toBe(true);
});
