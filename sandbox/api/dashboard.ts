/*
 * Builds a member's dashboard and saves the order of its widgets. Reading opens one scene for the
 * call, takes the stored layout or a usual one, drops the widgets the member may not see and lets
 * the rest produce their payloads from that scene. Saving merges the order sent by the app into
 * what is stored. The WIDGETS table ties a type to its builder and permission, and isSeen is the
 * one place that reads the permission.
 */
import { z } from 'zod';
import {
  DASHBOARD_WIDGET_TYPES,
  type DashboardWidgetType,
  dashboardLayoutSchema,
  dashboardWidgetTypeSchema,
  normalizeDashboardLayoutInput,
} from '@/rules';
import type { PermissionKey } from '@/rules/permissions';
import type { DashboardData } from '@/rules/schemas/dashboard-payload';
import type { Sql } from '../database';
import { type MemberCall, type Route, readBody } from './frame';
import * as money from './widgets/money';
import * as people from './widgets/people';
import { openScene, type Scene, type Widget } from './widgets/scene';
import * as stock from './widgets/stock';
import * as work from './widgets/work';

/**
 * Any member may call both routes; what they get to see is decided widget by widget in isSeen.
 */
export const dashboardRoutes: Route[] = [
  ['GET', '/dashboard', 'member', readDashboard],
  ['PUT', '/dashboard', 'member', saveLayout],
];

/** Each widget, and what it takes to see it: nothing for what is the member's own. */
const WIDGETS: Record<DashboardWidgetType, [Widget, PermissionKey?]> = {
  revenueCollected: [money.revenueCollected, 'invoices:read'],
  profit: [money.profit, 'reports:read'],
  outstandingBalance: [money.outstandingBalance, 'invoices:read'],
  jobsTodayCount: [work.jobsTodayCount, 'jobs:read'],
  customersCount: [people.customersCount, 'customers:read'],
  technicianUtilization: [people.technicianUtilization, 'dispatch:read'],
  myJobsToday: [work.myJobsToday, 'jobs:read'],
  mySchedule: [work.mySchedule, 'jobs:read'],
  myRoute: [work.myRoute, 'jobs:read'],
  unreadMessages: [people.unreadMessages, 'chat:access'],
  todaysJobs: [work.todaysJobs, 'jobs:read'],
  activeEmployeesToday: [people.activeEmployeesToday, 'dispatch:read'],
  thisWeek: [money.thisWeek, 'reports:read'],
  invoicesOverview: [money.invoicesOverview, 'invoices:read'],
  estimatesOverview: [money.estimatesOverview, 'estimates:read'],
  teamOverview: [people.teamOverview, 'dispatch:read'],
  upcomingJobs: [work.upcomingJobs, 'jobs:read'],
  checklistsOverview: [work.checklistsOverview, 'jobs:read'],
  safetyFormsOverview: [work.safetyFormsOverview, 'jobs:read'],
  activeJobs: [work.activeJobs, 'jobs:read'],
  reportsSummary: [money.reportsSummary, 'reports:read'],
  notifications: [people.notifications],
  calendarGrid: [work.calendarGrid, 'jobs:read'],
  schedulePlanner: [work.schedulePlanner, 'jobs:read'],
  jobsMap: [work.jobsMap, 'jobs:read'],
  jobsByStatus: [work.jobsByStatus, 'jobs:read'],
  quickNewJob: [work.quickNewJob, 'jobs:write'],
  quickNewEstimate: [work.quickNewEstimate, 'estimates:write'],
  quickNewInvoice: [work.quickNewInvoice, 'invoices:write'],
  quickNewCustomer: [work.quickNewCustomer, 'customers:write'],
  myVanStock: [stock.myVanStock, 'warehouses:read'],
  purchaseOrdersOverview: [stock.purchaseOrdersOverview, 'purchaseOrders:read'],
  subcontractorInsurance: [stock.subcontractorInsurance, 'team:manage'],
  expensesThisMonth: [money.expensesThisMonth, 'reports:read'],
  equipmentServiceDue: [stock.equipmentServiceDue, 'customers:read'],
  currentJobClock: [work.currentJobClock],
};

/** What members see who have chosen nothing yet: those in the field their own day, the office everybody's. */
const IN_THE_FIELD: DashboardWidgetType[] = [
  'currentJobClock',
  'myJobsToday',
  'unreadMessages',
  'upcomingJobs',
];
/**
 * The order here is the order shown. The list is still filtered by permission, so somebody in the
 * office without invoices:read simply gets a shorter one.
 */
const IN_THE_OFFICE: DashboardWidgetType[] = [
  'jobsTodayCount',
  'technicianUtilization',
  'revenueCollected',
  'outstandingBalance',
  'todaysJobs',
  'quickNewJob',
  'quickNewEstimate',
  'quickNewInvoice',
  'quickNewCustomer',
  'jobsMap',
  'jobsByStatus',
  'invoicesOverview',
  'estimatesOverview',
  'currentJobClock',
];

/**
 * An entry without a second element is open to every member, as with notifications and
 * currentJobClock.
 */
const isSeen = ({ may }: Scene, type: DashboardWidgetType) => {
  const [, permission] = WIDGETS[type];
  return permission === undefined || may(permission);
};

/**
 * Gives undefined if the member has no row, which is not the same as a saved layout without
 * widgets.
 */
async function storedLayout(sql: Sql, memberId: string) {
  const [row] = await sql.query<{ layout: unknown }>(
    `select layout from service.dashboards where team_member_id = $1`,
    [memberId],
  );
  // The stored JSON is normalized first and then checked; a layout that does not fit even then
  // makes the call fail here instead of inside a widget.
  return row && dashboardLayoutSchema.parse(normalizeDashboardLayoutInput(row.layout)).widgets;
}

async function readDashboard(call: MemberCall): Promise<DashboardData> {
  const scene = await openScene(call);
  const usual = scene.may('dispatch:read') ? IN_THE_OFFICE : IN_THE_FIELD;
  // Only a missing layout falls back to the usual one. Somebody who removed every widget has an
  // empty list, which is kept. In the usual layout no type occurs twice, so the type can serve as
  // the id.
  const layout = (await storedLayout(call.db, scene.memberId)) ?? usual.map((type) => ({ id: type, type }));
  const titleOf = (type: DashboardWidgetType) => scene.t(`dashboard.widgets.${type}`);
  // Filtered before any payload is built, so the data behind a hidden widget is not even queried.
  // The stored layout is not changed, and the widget returns once the permission does.
  const seen = layout.filter(({ type }) => isSeen(scene, type));
  // The payloads are built side by side and keep the layout's order; if one fails, the whole call
  // fails. What is available does not depend on the layout, so it also names widgets already in
  // use.
  return {
    widgets: await Promise.all(
      seen.map(async ({ id, type }) => ({
        id,
        type,
        title: titleOf(type),
        payload: await WIDGETS[type][0](scene),
      })),
    ),
    available: DASHBOARD_WIDGET_TYPES.filter((type) => isSeen(scene, type)).map((type) => ({
      type,
      title: titleOf(type),
    })),
    currency: scene.currency,
  };
}

/**
 * Zod drops keys that are not named here, so a width or config sent by the app cannot overwrite
 * the stored one.
 */
const wanted = z.object({
  widgets: z.array(z.object({ id: z.string().min(1), type: dashboardWidgetTypeSchema })),
});

/** The app sends only the order: how large a widget is on the web, and what it is set to, stays. */
async function saveLayout(call: MemberCall) {
  const { widgets } = await readBody(call, wanted);
  const { db, member } = call;
  // A member who saves for the first time has nothing to merge with, and the layout then holds
  // just ids and types.
  const stored = (await storedLayout(db, member.id)) ?? [];
  // The stored widget is spread first and the sent one over it. A stored a with w 2 and a config,
  // sent as id and type only, keeps both. A new id starts without settings, and a stored widget
  // whose id is not sent is dropped.
  const layout = {
    widgets: widgets.map((widget) => ({ ...stored.find(({ id }) => id === widget.id), ...widget })),
  };
  // There is one row for each member, so saving again replaces the layout as a whole. That is why
  // the merge has to be complete before this point.
  await db.query(
    `insert into service.dashboards (team_member_id, layout) values ($1, $2)
     on conflict (team_member_id) do update set layout = excluded.layout`,
    [member.id, JSON.stringify(layout)],
  );
}
