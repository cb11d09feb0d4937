import { roleHasPermission } from '../permissions';

/** Everybody sees and edits their own hours; those of others take a permission. */
export interface TimesheetAccess {
  /** Null for a user who is no team member. */
  ownTeamMemberId: string | null;
  canViewOthers: boolean;
  canEditOthers: boolean;
}

export function timesheetAccessRules(
  permissions: readonly string[],
  ownTeamMemberId: string | null,
): TimesheetAccess {
  return {
    ownTeamMemberId,
    canViewOthers: roleHasPermission(permissions, 'timesheets:read'),
    canEditOthers: roleHasPermission(permissions, 'timesheets:write'),
  };
}

export function canViewTimesheet(access: TimesheetAccess, teamMemberId: string): boolean {
  return teamMemberId === access.ownTeamMemberId || access.canViewOthers;
}

export function canEditTimesheet(access: TimesheetAccess, teamMemberId: string): boolean {
  return teamMemberId === access.ownTeamMemberId || access.canEditOthers;
}

/** Whose timesheet to show: the one asked for if it may be seen, else the user's own. */
export function resolveRequestedTimesheet(
  access: TimesheetAccess,
  requestedId: string | null | undefined,
): string | null {
  return requestedId && canViewTimesheet(access, requestedId) ? requestedId : access.ownTeamMemberId;
}
