/*
 * Checks the whole result of workingHoursWindow, so that configured, isOpenNow and closesAtIso are
 * compared together in each case. The cases share one row for Sunday and vary its fields, the list
 * of rows or the time of asking.
 */
import { expect, test } from 'vitest';
import { workingHoursWindow } from './working-hours';

const sunday = { day: 0, isOpen: true, openTime: '22:00', closeTime: '06:00' };
/**
 * 2 June 2024 is a Sunday. Its close at 06:00 lies before its opening at 22:00, so the close moves
 * on a day, to 3 June.
 */
const tomorrowAtSix = '2024-06-03T06:00:00.000Z';

test.each([
  [
    'open past midnight',
    [sunday],
    '23:00',
    { configured: true, isOpenNow: true, closesAtIso: tomorrowAtSix },
  ],
  ["yesterday's row", [sunday], '02:00', { configured: true, isOpenNow: false, closesAtIso: tomorrowAtSix }],
  [
    'equal times are 24 hours',
    [{ ...sunday, closeTime: '22:00' }],
    '23:00',
    { configured: true, isOpenNow: true, closesAtIso: '2024-06-03T22:00:00.000Z' },
  ],
  [
    'no row for today',
    [{ ...sunday, day: 1 }],
    '23:00',
    { configured: true, isOpenNow: false, closesAtIso: null },
  ],
  [
    'bad time',
    [{ ...sunday, openTime: '9:00' }],
    '23:00',
    { configured: true, isOpenNow: false, closesAtIso: null },
  ],
  ['no hours given', [], '23:00', { configured: false, isOpenNow: false, closesAtIso: null }],
  ['nothing stored', null, '23:00', { configured: false, isOpenNow: false, closesAtIso: null }],
])('opening hours: %s', (_case, rows, time, expected) => {
  expect(workingHoursWindow(rows, 'UTC', `2024-06-02T${time}:00Z`)).toEqual(expected);
});
