/*
 * Sets what a member's dashboard may hold and brings stored layouts, old or new, into the one
 * shape that the schema tests. Normalizing has to come first: the schema refuses rows, and one
 * unlisted type fails the whole layout. Both steps read the same list of types, so they agree on
 * what is known.
 */
import { z } from 'zod';
import {
  BOARD_COLUMNS,
  isRecord,
  knownWidgets,
  normalizeLayout,
  WIDGET_MIN_HEIGHT,
  widgetFields,
} from './widget-board';

export const DASHBOARD_WIDGET_TYPES = [
  'revenueCollected',
  'profit',
  'outstandingBalance',
  'jobsTodayCount',
  'customersCount',
  'technicianUtilization',
  'myJobsToday',
  'mySchedule',
  'myRoute',
  'unreadMessages',
  'todaysJobs',
  'activeEmployeesToday',
  'thisWeek',
  'invoicesOverview',
  'estimatesOverview',
  'teamOverview',
  'upcomingJobs',
  'checklistsOverview',
  'safetyFormsOverview',
  'activeJobs',
  'reportsSummary',
  'notifications',
  'calendarGrid',
  'schedulePlanner',
  'jobsMap',
  'jobsByStatus',
  'quickNewJob',
  'quickNewEstimate',
  'quickNewInvoice',
  'quickNewCustomer',
  'myVanStock',
  'purchaseOrdersOverview',
  'subcontractorInsurance',
  'expensesThisMonth',
  'equipmentServiceDue',
  'currentJobClock',
] as const;

export type DashboardWidgetType = (typeof DASHBOARD_WIDGET_TYPES)[number];

/** A dashboard may hold several of these, each for templates of its own. */
export const DASHBOARD_MULTI_INSTANCE_WIDGET_TYPES = [
  'checklistsOverview',
  'safetyFormsOverview',
] as const satisfies readonly DashboardWidgetType[];

export const DASHBOARD_GRID_COLUMNS = BOARD_COLUMNS;
export const DASHBOARD_WIDGET_MIN_HEIGHT = WIDGET_MIN_HEIGHT;

export const dashboardWidgetTypeSchema = z.enum(DASHBOARD_WIDGET_TYPES);

/** The templates that an overview shows; none named shows all. */
export const dashboardWidgetConfigSchema = z.object({ templateIds: z.array(z.string()).optional() });

export const dashboardWidgetInstanceSchema = z.object({
  ...widgetFields,
  type: dashboardWidgetTypeSchema,
  config: dashboardWidgetConfigSchema.optional(),
});

export const dashboardLayoutSchema = z.object({ widgets: z.array(dashboardWidgetInstanceSchema) });

/** Also reads the older form: rows of widgets, most of them named by their type alone. */
export function normalizeDashboardLayoutInput(value: unknown): unknown {
  // A rows array decides for the older form, even when a widgets list stands beside it; that list
  // is then ignored.
  if (!isRecord(value) || !Array.isArray(value.rows)) return normalizeLayout(value, DASHBOARD_WIDGET_TYPES);
  const widgets = value.rows.flatMap((row: unknown, rowIndex) => {
    // A row that is null or has no widgets array adds nothing, and the other rows are still read.
    const entries: unknown[] = isRecord(row) && Array.isArray(row.widgets) ? row.widgets : [];
    // Row and place keep the made-up ids apart when a type occurs twice: the second entry of the
    // first row, teamOverview, becomes legacy-0-1-teamOverview. Both are counted before unknown
    // types go.
    return entries.map((entry, index) =>
      typeof entry === 'string' ? { id: `legacy-${rowIndex}-${index}-${entry}`, type: entry } : entry,
    );
  });
  return { widgets: knownWidgets(widgets, DASHBOARD_WIDGET_TYPES) };
}
