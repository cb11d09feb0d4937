/*
 * Sets which widgets the admin board may hold and the schema that a layout of them must pass. A
 * stored layout goes through the normalizer first, then the schema. The order matters, because the
 * enum refuses a whole layout over one unlisted type, while the normalizer drops that widget
 * alone.
 */
import { z } from 'zod';
import { BOARD_COLUMNS, normalizeLayout, widgetFields } from './widget-board';

/**
 * Taking a name out makes the normalizer drop stored widgets of that type without an error.
 */
export const ADMIN_DASHBOARD_WIDGET_TYPES = [
  'businessesCount',
  'activeUsersCount',
  'openTicketsCount',
  'clientRevenue',
  'platformIntake',
  'revenueTrend',
  'profitThisMonth',
  'vatPosition',
  'smsMargin',
  'signupsTrend',
  'jobsTrend',
  'growthSummary',
  'recentSignups',
  'liveDemos',
  'recentActivity',
  'failedJobs',
  'recentErrors',
  'openTicketsList',
  'systemHealth',
  'pendingTimesheets',
  'uptimeResponse',
  'staffNotes',
  'androidVersions',
  'androidDevices',
  'mobileErrors',
] as const;

export const ADMIN_DASHBOARD_GRID_COLUMNS = BOARD_COLUMNS;

export const adminDashboardWidgetTypeSchema = z.enum(ADMIN_DASHBOARD_WIDGET_TYPES);

export const adminDashboardWidgetInstanceSchema = z.object({
  ...widgetFields,
  type: adminDashboardWidgetTypeSchema,
});

export const adminDashboardLayoutSchema = z.object({ widgets: z.array(adminDashboardWidgetInstanceSchema) });

export function normalizeAdminDashboardLayoutInput(value: unknown): unknown {
  return normalizeLayout(value, ADMIN_DASHBOARD_WIDGET_TYPES);
}
