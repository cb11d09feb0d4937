/*
 * Checks a job's milestone totals, the conversions between amounts and percentages, and the
 * closing milestone.
 */
import { expect, test } from 'vitest';
import {
  amountForPercent,
  finalMilestoneAmount,
  percentForAmount,
  summariseSchedule,
} from './payment-schedule';

const milestone = (amount: number, invoiceId: string | null = null) => ({ amount, invoiceId });

test('a schedule may ask for more than the job is worth, by a cent', () => {
  const milestones = [milestone(300), milestone(300, 'invoice'), milestone(400.01)];
  // 1000 less 1000.01 is below zero, so the unscheduled part stops at 0 and the flag reports the
  // excess.
  expect(summariseSchedule(milestones, 1000)).toEqual({
    subtotal: 1000,
    scheduled: 1000.01,
    invoiced: 300,
    unscheduled: 0,
    overScheduled: true,
  });
});

test('sums of tenths leave no dust', () => {
  // 0.1 + 0.2 gives 0.30000000000000004; without rounding, that would count as more than 0.3.
  const summary = summariseSchedule([milestone(0.1), milestone(0.2)], 0.3);
  expect(summary).toMatchObject({ scheduled: 0.3, unscheduled: 0, overScheduled: false });
});

test('amounts and percentages of a job', () => {
  expect(amountForPercent(1234.56, 30)).toBe(370.37);
  expect(percentForAmount(300, 100)).toBe(33.33);
  expect(percentForAmount(0, 100)).toBeNull();
  expect(finalMilestoneAmount([milestone(250), milestone(250)], 1000)).toBe(500);
  expect(finalMilestoneAmount([milestone(1200)], 1000)).toBe(0);
});
