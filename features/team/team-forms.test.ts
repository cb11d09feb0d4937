import { expect, test } from 'vitest';
import { timesProblem } from '@/features/planning/hand-entered-times';
import { hoursLabel, isFinished } from './member-work';
import { personFields, personInput } from './personal-details';
import { copyToRest, weekOf } from './working-week';

test('time may run on only from today, from the past, and while nothing later runs', () => {
  const zone = 'America/New_York';
  const now = Date.parse('2026-07-02T01:30Z');
  const at = (day: string, start: number, end: number | null, running?: string) =>
    timesProblem({ day, start, end }, zone, running ? [{ clockIn: running, clockOut: null }] : [], now);
  const refused = 'errors.timesheets.dateStartAndEnd';
  // It is 21:30 on the first of July there.
  expect(at('2026-07-01', 21 * 60, null)).toBeNull();
  expect(at('2026-07-01', 22 * 60, null)).toBe(refused);
  expect(at('2026-06-30', 21 * 60, null)).toBe(refused);
  expect(at('2026-07-02', 0, null)).toBe(refused);
  expect(at('2026-07-01', 21 * 60, null, '2026-07-02T01:15Z')).toBe(refused);
  expect(at('2026-07-01', 21 * 60, null, '2026-07-02T00:15Z')).toBeNull();
  expect(at('2026-06-30', 17 * 60, 17 * 60)).toBe('mobile.member.finishAfterStart');
  expect(at('2026-06-30', 9 * 60, 17 * 60)).toBeNull();
});

test('minutes are told as hours with one decimal', () => {
  expect([90, 0, 100, 45].map(hoursLabel)).toEqual(['1.5h', '0.0h', '1.7h', '0.8h']);
});

test('a week has seven days; the hours of one are copied to those that are worked', () => {
  const week = weekOf([
    { day: 1, isOpen: true, openTime: '07:30', closeTime: '16:00' },
    { day: 2, isOpen: true },
    { day: 2, isOpen: true, openTime: '10:00' },
  ]);
  expect(week[2]).toEqual({ isOpen: true, openTime: '10:00', closeTime: '17:00' });
  expect(week[0]).toEqual({ isOpen: false, openTime: '09:00', closeTime: '17:00' });
  expect(copyToRest(week, 1)).toEqual({ 2: { isOpen: true, openTime: '07:30', closeTime: '16:00' } });
});

test('an address ends with its first line, and blanks are nothing', () => {
  const address = { line1: '3 Quay Street', line2: ' ', city: 'Whitford', country: 'gb' };
  const person = { fullName: ' Ada ', phone: ' ', nextOfKinName: null, nextOfKinPhone: '0161', address };
  expect(personInput(personFields(person))).toEqual({
    fullName: 'Ada',
    phone: null,
    nextOfKinName: null,
    nextOfKinPhone: '0161',
    address: { line1: '3 Quay Street', city: 'Whitford', region: '', postalCode: '', country: 'GB' },
  });
  expect(personInput({ ...personFields(person), line1: ' ' }).address).toBeNull();
});

test('work is done in every stage that ends it, however the business calls that, but not when cancelled', () => {
  const stages = new Map([['trade', [{ key: 'signed_off', label: 'Signed off', isTerminal: true }]]]);
  const inStage = (stageKey: string) => isFinished({ stageKey, tradeConfigId: 'trade' }, stages);
  expect(['completed', 'invoiced', 'signed_off', 'on_site', 'cancelled'].map(inStage)).toEqual([
    true,
    true,
    true,
    false,
    false,
  ]);
});
