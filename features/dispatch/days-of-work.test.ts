import { expect, test } from 'vitest';
import type { JobListItem } from '@/features/jobs/job-list';
import { daysOfWork } from './days-of-work';

const job = (id: string, start: string | null, end: string | null = null) =>
  ({ id, scheduledStart: start, scheduledEnd: end }) as JobListItem;

/** The ids under each day; a text without a zone is a time on the device's clocks. */
const plan = (jobs: JobListItem[], days: number, order?: string[]) =>
  daysOfWork(jobs, '2027-03-26', days, order).map(({ day, jobs: its }) => [
    day,
    its.map(({ id }) => id).join(),
  ]);

test('a day holds what begins on it, today also what still runs; yesterday’s copy shows nothing that is over', () => {
  const jobs = [
    job('over', '2027-03-25T09:00', '2027-03-25T10:00'),
    job('three days', '2027-03-25T09:00', '2027-03-27T17:00'),
    job('night', '2027-03-26T00:00'),
    job('sixth day', '2027-04-01T23:59'),
    job('a week on', '2027-04-02T00:00'),
    job('some day', null),
    job('broken', 'soon'),
  ];
  expect(plan(jobs, 1)).toEqual([['2027-03-26', 'three days,night']]);
  expect(plan(jobs, 7)).toEqual([
    ['2027-03-26', 'three days,night'],
    ['2027-04-01', 'sixth day'],
  ]);
});

test('only today is in driving order, with what the order doesn’t know at its end', () => {
  const today = ['a', 'b', 'c'].map((id, hour) => job(id, `2027-03-26T1${hour}:00`));
  const jobs = [...today, job('d', '2027-03-27T09:00'), job('e', '2027-03-27T10:00')];
  expect(plan(jobs, 7, ['b', 'a'])).toEqual([
    ['2027-03-26', 'b,a,c'],
    ['2027-03-27', 'd,e'],
  ]);
  expect(plan(jobs, 1, ['gone', 'c', 'e'])).toEqual([['2027-03-26', 'c,a,b']]);
});
