/*
 * Checks how the lookups turn invoice, vehicle and job stage names into badge looks.
 */
import { expect, test } from 'vitest';
import { invoiceStatusVariant, jobStageVariant, vehicleStatusVariant } from './statuses';

test('a status outside the list looks secondary', () => {
  // Plain objects inherit "constructor", so it stays secondary just because the lookup asks for
  // own keys; "Overdue" shows that case counts.
  expect(['overdue', 'Overdue', 'constructor'].map(invoiceStatusVariant)).toEqual([
    'destructive',
    'secondary',
    'secondary',
  ]);
  expect(vehicleStatusVariant('active')).toBe('default');
});

test.each([
  ['invoiced', 'warning'],
  ['unpaid', 'success'],
  ['Cancelled by customer', 'destructive'],
  ['On_Site', 'warning'],
  ['On Site', 'secondary'],
  ['scheduled', 'secondary'],
])('the stage %s looks %s', (stage, variant) => {
  expect(jobStageVariant(stage)).toBe(variant);
});
