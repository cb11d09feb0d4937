/*
 * Checks seeing, editing and the choice of timesheet together, for the same user and the same
 * request.
 */
import { expect, test } from 'vitest';
import {
  canEditTimesheet,
  canViewTimesheet,
  resolveRequestedTimesheet,
  timesheetAccessRules,
} from './timesheet-access';

// Permission to write doesn't bring permission to read, so such a user is shown their own. An
// empty id counts as no request, even for someone who may read all.
test.each([
  ['a member', [], 'me', 'me', true, true, 'me'],
  ['a member, of another', [], 'me', 'other', false, false, 'me'],
  ['who may read, of another', ['timesheets:read'], 'me', 'other', true, false, 'other'],
  ['who may only write, of another', ['timesheets:write'], 'me', 'other', false, true, 'me'],
  ['no member', [], null, 'other', false, false, null],
  ['no member who may read', ['timesheets:read'], null, 'other', true, false, 'other'],
  ['asking for nobody', ['timesheets:read'], 'me', '', true, false, 'me'],
])('the timesheet for %s', (_case, permissions, own, asked, view, edit, shown) => {
  const access = timesheetAccessRules(permissions, own);
  expect(canViewTimesheet(access, asked)).toBe(view);
  expect(canEditTimesheet(access, asked)).toBe(edit);
  expect(resolveRequestedTimesheet(access, asked)).toBe(shown);
});
