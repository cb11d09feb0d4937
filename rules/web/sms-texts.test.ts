/*
 * Checks the exact wording of both texts, and with it how names are shortened and optional parts
 * left out.
 */
import { expect, test } from 'vitest';
import { appointmentReminderSms, onMyWaySms } from './sms-texts';

// The second name has exactly 24 characters once trimmed, so it keeps its full stop. The emoji
// takes two units, the 24th and 25th, and is dropped whole.
test.each([
  ['Jones Plumbing & Heating Ltd', 'Jones Plumbing'],
  ['  Twenty-four letters Ltd. ', 'Twenty-four letters Ltd.'],
  ['A'.repeat(30), 'A'.repeat(24)],
  [`${'A'.repeat(23)}🔧 Ltd`, 'A'.repeat(23)],
])('%s signs as %s', (businessName, name) => {
  expect(onMyWaySms({ businessName })).toBe(`${name}: your technician is on the way.`);
});

// 0.4 is above zero, so the phrase appears although it rounds to 0.
test.each([
  [0, ''],
  [0.4, ', about 0 minutes away'],
  [2.5, ', about 3 minutes away'],
])('%d minutes to go', (etaMinutes, eta) => {
  expect(onMyWaySms({ businessName: 'Jones', etaMinutes })).toBe(
    `Jones: your technician is on the way${eta}.`,
  );
});

test.each([
  [' Anna Maria Smith', ' Anna is booked to visit.'],
  ['  ', ''],
])('a reminder of a visit by %j', (technicianName, visit) => {
  const reminder = { businessName: 'Jones', scheduledFor: 'on Monday at 9:00', technicianName };
  expect(appointmentReminderSms(reminder)).toBe(
    `Jones: reminder of your appointment on Monday at 9:00.${visit}`,
  );
});
