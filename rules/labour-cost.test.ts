import { expect, test } from 'vitest';
import {
  daysInRange,
  hasMissingRate,
  type PersonPay,
  parseBusinessExpenseCategory,
  parsePayType,
  personCostCents,
  summariseLabour,
} from './labour-cost';

const pay = (more: Partial<PersonPay>): PersonPay => ({
  payType: 'hourly',
  hours: 0,
  hourlyRateCents: null,
  salaryCents: null,
  salaryPeriod: 'year',
  ...more,
});

test.each([
  ['2024-01-01', '2024-01-31', 31],
  ['2024-01-01', '2024-01-01', 1],
  ['2024-02-01', '2024-01-31', 0],
  ['someday', '2024-01-31', 0],
])('%s to %s is %i days', (from, to, days) => {
  expect(daysInRange(from, to)).toBe(days);
});

test.each([
  [pay({ payType: 'salary', salaryCents: 730 }), 31, 62],
  [pay({ payType: 'salary', salaryCents: 365, salaryPeriod: 'month' }), 30, 360],
  [pay({ hours: 12.5, hourlyRateCents: 20 }), 31, 250],
  [pay({ hours: 12.5 }), 31, 0],
  [pay({ payType: 'unpaid', hours: 5, hourlyRateCents: 20 }), 31, 0],
])('%j over %i days costs %i cents', (person, days, cents) => {
  expect(personCostCents(person, days)).toBe(cents);
});

test('a missing rate is one that would have cost something', () => {
  const people = [
    pay({ hours: 1 }),
    pay({}),
    pay({ payType: 'salary' }),
    pay({ payType: 'unpaid', hours: 5 }),
  ];
  expect(people.map(hasMissingRate)).toEqual([true, false, true, false]);
});

test('the wage bill, the dearest first', () => {
  const people = [
    { name: 'Ana', ...pay({ hours: 3 }) },
    { name: 'Ben', ...pay({ hours: 10, hourlyRateCents: 2000 }) },
    { name: 'Cleo', ...pay({ payType: 'salary', hours: 4, salaryCents: 70000, salaryPeriod: 'week' }) },
  ];
  const summary = summariseLabour(people, { from: '2024-01-01', to: '2024-01-07' });
  expect(summary.lines.map((line) => line.name)).toEqual(['Cleo', 'Ben', 'Ana']);
  expect(summary).toMatchObject({
    totalHours: 17,
    totalCostCents: 90000,
    hourlyCostCents: 20000,
    salaryCostCents: 70000,
    hasMissingRates: true,
  });
});

test('stored texts are trimmed, not guessed at', () => {
  expect([' hourly ', 'Hourly', 3].map(parsePayType)).toEqual(['hourly', null, null]);
  expect([' Van hire ', '  ', null].map(parseBusinessExpenseCategory)).toEqual(['Van hire', null, null]);
});
