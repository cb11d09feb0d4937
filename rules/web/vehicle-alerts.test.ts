/*
 * Checks the stages of insurance and service alerts on either side of their limits, and the keys
 * that tell alerts apart.
 */
import { expect, test } from 'vitest';
import { vehicleAlertKey, vehicleAlerts } from './vehicle-alerts';

const policy = (id: string, coverageEndsAt: string) => ({ id, provider: 'Norrick', coverageEndsAt });
const van = { policies: [], maintenance: [], odometer: null, today: '2027-03-01' };

// 31 March is exactly 30 days off and still gives notice; 1 April is 31 days off and doesn't.
test.each([
  ['2027-02-28', 'overdue'],
  ['2027-03-01', 'due'],
  ['2027-03-31', 'upcoming'],
  ['2027-04-01', undefined],
])('cover that ends on %s', (day, stage) => {
  // Of two policies with the same end the earlier in the list is kept, so the key names "new" and
  // not "copy".
  const policies = [policy('old', '2026-03-01'), policy('new', day), policy('copy', day)];
  const [alert] = vehicleAlerts({ ...van, policies });
  expect(alert?.stage).toBe(stage);
  if (alert) expect(vehicleAlertKey('van', alert)).toBe(`van:insurance:new:${stage}`);
});

// The service is also due today by its date, so that alert comes first in each case; without an
// odometer reading it is the only one.
test.each([
  [9999, 'overdue', '9,999'],
  [10_000, 'due', '10,000'],
  [10_500, 'upcoming', '10,500'],
  [10_501, undefined, ''],
])('a service due at %i miles', (nextServiceDueMileage, stage, written) => {
  const service = { id: 'oil', description: 'Oil', nextServiceDueDate: '2027-03-01', nextServiceDueMileage };
  const byDate = { kind: 'service_date', stage: 'due', referenceId: 'oil', detail: 'Oil — due 2027-03-01' };
  const detail = `Oil — due at ${written}, now 10,000`;
  const byMileage = stage ? [{ kind: 'service_mileage', stage, referenceId: 'oil', detail }] : [];
  expect(vehicleAlerts({ ...van, maintenance: [service], odometer: 10_000 })).toEqual([byDate, ...byMileage]);
  expect(vehicleAlerts({ ...van, maintenance: [service] })).toEqual([byDate]);
});
