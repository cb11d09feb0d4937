import { expect, test } from 'vitest';
import { findByCode } from './equipment/job-equipment';
import { EMPTY_MILESTONE, readMilestone, valueProblem } from './milestones/milestone-form';
import { billableMinutes, entryMinutes } from './time/job-time';
import { readPlainNumber } from './usage/plain-number';

test.each([
  ['percent', '33,333', 33.333, null],
  ['percent', '100', 100, null],
  ['percent', '100.5', null, 'Enter a percentage up to 100.'],
  ['percent', '1.2.3', null, 'Enter a percentage up to 100.'],
  ['percent', '0', null, null],
  ['percent', '-5', null, null],
  ['amount', '2500', 2500, null],
  ['amount', '12,5', 12.5, null],
  ['amount', '1,250', null, 'e.g. 1250.00'],
] as const)('a milestone of %s %s', (basis, value, read, problem) => {
  const form = { ...EMPTY_MILESTONE, name: ' Deposit ', basis, value };
  expect(readMilestone(form, '2027-01-01')).toEqual(
    read === null ? null : { name: 'Deposit', basis, value: read },
  );
  expect(valueProblem(form)).toBe(problem);
});

test('a milestone is due on the picked day, else so many days from today', () => {
  const form = { ...EMPTY_MILESTONE, name: 'Deposit', value: '40', days: 30 };
  expect(readMilestone(form, '2027-01-15')?.dueAt).toBe('2027-02-14');
  expect(readMilestone({ ...form, day: '2027-03-01' }, '2027-01-15')?.dueAt).toBe('2027-03-01');
});

test('what is used is typed with a point', () => {
  expect(['1.5', ' 2 ', '', '1,5', 'two'].map(readPlainNumber)).toEqual([1.5, 2, 0, null, null]);
});

test('a scanned label leads to its piece by the link on it, else by the serial number', () => {
  const piece = (id: string, serialNumber: string | null) => ({
    id,
    name: '',
    brand: null,
    model: null,
    serialNumber,
    installDate: null,
    warrantyExpiresAt: null,
    customerName: '',
    propertyLabel: null,
  });
  const boiler = piece('0f1e2d3c-0000-4000-8000-00000000000a', 'ab12');
  const pump = piece('0f1e2d3c-0000-4000-8000-00000000000b', null);
  const find = (code: string) => findByCode([boiler, pump], code);
  expect(find(`HTTPS://TAVREL.EXAMPLE/ASSET/${pump.id.toUpperCase()}?S=1`)).toBe(pump);
  expect(find('AB12')).toBe(boiler);
  expect(find(`HTTPS://TAVREL.EXAMPLE/ASSET/${pump.id.replace('b', 'C').toUpperCase()}`)).toBeUndefined();
});

test('each entry counts in whole minutes, and only finished work that is not billed yet is to bill', () => {
  const entry = { id: '', memberName: '', entryType: 'work', clockIn: '2026-07-01T08:00:00Z', billed: false };
  const until = (time: string) => ({ ...entry, clockOut: `2026-07-01T${time}Z` });
  const running = { ...entry, clockOut: null };
  expect([until('08:20:30'), until('08:00:29'), until('07:00:00'), running].map(entryMinutes)).toEqual([
    21,
    0,
    0,
    null,
  ]);
  const others = [
    running,
    { ...until('09:00:00'), billed: true },
    { ...until('09:00:00'), entryType: 'break' },
  ];
  expect(billableMinutes([until('08:20:30'), until('08:20:30'), ...others])).toBe(42);
});
