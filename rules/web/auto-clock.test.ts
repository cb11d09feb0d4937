import { expect, test } from 'vitest';
import {
  type ClockOffFacts,
  type ClockOnFacts,
  decideAutoClockOff,
  decideAutoClockOn,
  decideLocationSharing,
  type LocationSharingFacts,
} from './auto-clock';

const open = { configured: true, isOpenNow: true, closesAtIso: '2027-03-01T17:00:00.000Z' };
const closed = { ...open, isOpenNow: false };
const noHours = { configured: false, isOpenNow: false, closesAtIso: null };

const arrived: ClockOnFacts = {
  enabled: true,
  hasOpenEntry: false,
  workedThisJobToday: false,
  onTimeOff: false,
  window: open,
  distanceMeters: 150,
  arrivalRadiusMeters: 150,
  at: '2027-03-01T08:00:00.000Z',
};

test.each<[Partial<ClockOnFacts>, string]>([
  [{}, arrived.at],
  [{ window: noHours }, arrived.at],
  [{ window: closed }, 'outsideHours'],
  [{ distanceMeters: 151 }, 'notArrived'],
  [{ distanceMeters: Number.NaN }, 'notArrived'],
  [{ workedThisJobToday: true }, 'alreadyWorkedThisJob'],
  [{ hasOpenEntry: true, onTimeOff: true }, 'alreadyClockedIn'],
  [{ onTimeOff: true, window: closed }, 'onTimeOff'],
  [{ enabled: false, hasOpenEntry: true }, 'disabled'],
])('clocking on with %j: %s', (facts, outcome) => {
  const decision = decideAutoClockOn({ ...arrived, ...facts });
  expect(decision.clockOn ? decision.at : decision.reason).toBe(outcome);
});

const left: ClockOffFacts = {
  enabled: true,
  entry: { jobId: 'job', clockIn: '2027-03-01T08:00:00Z' },
  jobId: 'job',
  distanceMeters: 301,
  arrivalRadiusMeters: 150,
  lastOnSiteAt: '2027-03-01T11:30:00Z',
  now: '2027-03-01T11:40:00Z',
};

test.each<[Partial<ClockOffFacts>, string]>([
  [{}, '2027-03-01T11:30:00.000Z'],
  [{ lastOnSiteAt: '2027-03-01T07:00:00Z' }, '2027-03-01T08:00:00.000Z'],
  [{ lastOnSiteAt: '2027-03-01T12:00:00Z' }, '2027-03-01T11:40:00.000Z'],
  [{ now: '2027-03-01T08:05:00Z' }, '2027-03-01T08:05:00.000Z'],
  [{ now: '2027-03-01T08:04:59Z' }, 'tooSoon'],
  [{ distanceMeters: 300 }, 'stillOnSite'],
  [{ distanceMeters: Number.NaN }, 'stillOnSite'],
  [{ lastOnSiteAt: undefined }, 'neverOnSite'],
  [{ lastOnSiteAt: 'yesterday' }, 'neverOnSite'],
  [{ jobId: 'next job' }, 'otherJob'],
  [{ entry: null }, 'notClockedIn'],
])('clocking off with %j: %s', (facts, outcome) => {
  const decision = decideAutoClockOff({ ...left, ...facts });
  expect(decision.clockOff ? decision.at : decision.reason).toBe(outcome);
});

const working: LocationSharingFacts = {
  shareLocationEnabled: true,
  onTimeOff: false,
  stillClockedIn: false,
  window: open,
};

test.each<[Partial<LocationSharingFacts>, string | null, string | null]>([
  [{}, null, open.closesAtIso],
  [{ window: noHours }, null, null],
  [{ window: closed }, 'outsideHours', null],
  [{ window: closed, stillClockedIn: true }, null, null],
  [{ onTimeOff: true, stillClockedIn: true }, 'timeOff', null],
  [{ shareLocationEnabled: false, stillClockedIn: true }, 'disabled', null],
])('sharing the location with %j: blocked by %s, until %s', (facts, blockedReason, closesAtIso) => {
  expect(decideLocationSharing({ ...working, ...facts })).toEqual({
    autoStart: blockedReason === null,
    blockedReason,
    closesAtIso,
  });
});
