/*
 * Pins how stored layouts are normalized and what the schemas then accept. The first tests run a
 * normalizer and compare its result, and the tables after them give the schemas values on both
 * sides of each limit.
 */
import { expect, test } from 'vitest';
import { dashboardLayoutSchema, normalizeDashboardLayoutInput } from './dashboard-layout';
import { dispatchLayoutSchema, normalizeDispatchLayoutInput } from './dispatch-layout';
import { mobileTabsSchema } from './tab-bar';

test('an older dashboard of rows becomes a list of known widgets', () => {
  const map = { id: 'm', type: 'jobsMap', w: 2 };
  // Holds both forms at once, and the rows win over the empty list. The null row adds nothing, and
  // weather is no known type.
  const old = {
    rows: [{ widgets: ['profit', 'teamOverview'] }, { widgets: ['weather', map] }, null],
    widgets: [],
  };
  const layout = normalizeDashboardLayoutInput(old);
  expect(layout).toEqual({
    widgets: [
      { id: 'legacy-0-0-profit', type: 'profit', w: 1 },
      { id: 'legacy-0-1-teamOverview', type: 'teamOverview', w: 1 },
      map,
    ],
  });
  expect(dashboardLayoutSchema.safeParse(layout).success).toBe(true);
});

test('unknown widgets are dropped, and what is no layout stays as it is', () => {
  const map = { id: 'm', type: 'liveMap' };
  // Only the last two entries survive. The default width lies under the widget's own fields, so a
  // stored 3 stays.
  const stored = { widgets: ['liveMap', null, { id: 'x', type: 'weather' }, map, { ...map, w: 3 }] };
  expect(normalizeDispatchLayoutInput(stored)).toEqual({
    widgets: [
      { ...map, w: 1 },
      { ...map, w: 3 },
    ],
  });
  // Here toBe asks for the same value, not a copy. Rows are no layout to the dispatch board.
  for (const other of [null, 'x', { layout: [] }, { rows: [] }]) {
    expect(normalizeDispatchLayoutInput(other)).toBe(other);
    expect(dispatchLayoutSchema.safeParse(other).success).toBe(false);
  }
});

// An unknown field such as config is stripped, not refused.
test.each([
  [{ h: 80, config: {} }, true],
  [{ w: 5 }, false],
  [{ w: 0 }, false],
  [{ h: 79 }, false],
  [{ id: '' }, false],
])('a widget with %j passes: %s', (change, passes) => {
  const widget = { id: 'm', type: 'liveMap', ...change };
  expect(dispatchLayoutSchema.safeParse({ widgets: [widget] }).success).toBe(passes);
});

test.each([
  [{ tabs: ['a', 'b', 'c', 'd', 'e'] }, true],
  [{ tabs: [] }, true],
  [{ tabs: ['a', 'b', 'c', 'd', 'e', 'f'] }, false],
  [{ tabs: [''] }, false],
  [{}, false],
  [null, false],
])('the saved tab bar %j passes: %s', (stored, passes) => {
  expect(mobileTabsSchema.safeParse(stored).success).toBe(passes);
});
