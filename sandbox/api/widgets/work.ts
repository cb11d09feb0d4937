import type { MessageKey } from '@/i18n';
import {
  addDays,
  defaultStageColor,
  formatShortDate,
  minutesSinceMidnight,
  startOfZonedDay,
  toDateTimeLocalValue,
  type WorkflowStage,
  zonedDateOf,
} from '@/rules';
import { type SafetyFormField, safetyFormAnswerValue } from '@/rules/safety-form';
import type { DashboardPart, DashboardRow } from '@/rules/schemas/dashboard-payload';
import { positionsAtWork } from '../positions';
import { MOST_ROWS, type Scene, type Widget } from './scene';

interface JobRow {
  id: string;
  title: string;
  starts: string | null;
  customer: string | null;
  stage: string;
  stages: WorkflowStage[] | null;
  lat: number | null;
  lng: number | null;
}

/** The business's jobs that meet a condition, in order of time; the condition's values begin with $2. */
const findJobs = ({ sql, businessId }: Scene, condition: string, values: unknown[], most = 1000) =>
  sql.query<JobRow>(
    `select j.id, j.title, j.scheduled_start as starts, c.full_name as customer, j.workflow_stage_key as stage,
       trade.workflow_stages as stages,
       (p.address ->> 'lat')::float as lat, (p.address ->> 'lng')::float as lng
     from jobs j left join customers c on c.id = j.customer_id left join properties p on p.id = j.property_id
     left join trade_configs trade on trade.id = j.trade_config_id
     where j.business_id = $1 and ${condition}
     order by j.scheduled_start, j.id limit ${most}`,
    [businessId, ...values],
  );

const BETWEEN = 'j.scheduled_start >= $2 and j.scheduled_start < $3';
const MINE = '$4 = any (j.assigned_team_member_ids)';
const today = ({ day }: Scene) => [day.startIso, day.endIsoExclusive];
const isOver = ({ stage, stages }: JobRow) => stages?.find(({ key }) => key === stage)?.isTerminal === true;
const isDone = `exists (
  select from jsonb_array_elements(trade.workflow_stages) stage
  where stage ->> 'key' = j.workflow_stage_key and stage ->> 'isTerminal' = 'true'
)`;

function stageOf({ stage, stages }: Pick<JobRow, 'stage' | 'stages'>) {
  const place = stages?.findIndex(({ key }) => key === stage) ?? -1;
  const known = stages?.[place];
  return {
    label: known?.label ?? stage,
    color: known?.color ?? defaultStageColor(stage, Math.max(place, 0)),
  };
}

/** For what need not stand out. */
const QUIET = '#79716b';

const timeOf = (starts: string, zone: string) => toDateTimeLocalValue(starts, zone).slice(11);

function toRow({ zone, today, locale }: Scene, job: JobRow): DashboardRow {
  const { label, color } = stageOf(job);
  const day = job.starts && zonedDateOf(job.starts, zone);
  const when = job.starts && day === today ? timeOf(job.starts, zone) : day && formatShortDate(day, locale);
  return {
    id: job.id,
    title: job.title,
    subtitle: job.customer,
    route: `/job/${job.id}`,
    badge: label,
    badgeColor: color,
    meta: when,
    color: isOver(job) ? QUIET : null,
  };
}

const listOf =
  (emptyKey: MessageKey, find: (scene: Scene) => Promise<JobRow[]>): Widget =>
  async (scene) => ({
    kind: 'list',
    rows: (await find(scene)).map((job) => toRow(scene, job)),
    emptyText: scene.t(emptyKey),
  });

export const todaysJobs: Widget = async (scene) => {
  const jobs = await findJobs(scene, BETWEEN, today(scene));
  const rows = jobs.slice(0, 2 * MOST_ROWS).map((job) => toRow(scene, job));
  if (rows.length < jobs.length) {
    rows.push({
      id: 'rest',
      title: scene.t('dashboard.guide.progress', { n: rows.length, total: jobs.length }),
      color: QUIET,
      route: scene.may('dispatch:read') ? '/dispatch' : '/jobs',
    });
  }
  return { kind: 'list', rows, emptyText: scene.t('dashboard.nothingScheduledToday') };
};

export const myJobsToday = listOf('dashboard.noJobsScheduledForYouToday', (scene) =>
  findJobs(scene, `${BETWEEN} and ${MINE}`, [...today(scene), scene.memberId]),
);

export const mySchedule = listOf('dashboard.noJobs', (scene) => {
  const end = startOfZonedDay(addDays(scene.today, 7), scene.zone);
  return findJobs(scene, `${BETWEEN} and ${MINE}`, [scene.day.startIso, end, scene.memberId], MOST_ROWS);
});

export const upcomingJobs = listOf('dashboard.upcomingJobs.none', (scene) =>
  findJobs(scene, 'j.scheduled_start >= $2', [scene.day.endIsoExclusive], MOST_ROWS),
);

export const activeJobs = listOf('dashboard.activeJobs.none', (scene) =>
  findJobs(
    scene,
    'exists (select from time_entries where job_id = j.id and clock_out is null)',
    [],
    MOST_ROWS,
  ),
);

/** Today's stops in the order that was last worked out, else by time. */
export const myRoute = listOf('dashboard.noJobsScheduledForYouToday', async (scene) => {
  const jobs = await findJobs(scene, `${BETWEEN} and ${MINE}`, [...today(scene), scene.memberId]);
  const [route] = await scene.sql.query<{ job_order: string[] | null }>(
    `select job_order from route_optimizations where team_member_id = $1 and route_date = $2`,
    [scene.memberId, scene.today],
  );
  const placeOf = ({ id }: JobRow) => {
    const place = route?.job_order?.indexOf(id) ?? -1;
    return place < 0 ? jobs.length : place;
  };
  return jobs.sort((a, b) => placeOf(a) - placeOf(b));
});

export const jobsTodayCount: Widget = async (scene) => {
  const jobs = await findJobs(scene, BETWEEN, today(scene));
  const done = jobs.filter(isOver).length;
  return {
    kind: 'stat',
    value: jobs.length,
    ...(jobs.length > 0 && { meterPercent: (100 * done) / jobs.length }),
  };
};

export const jobsByStatus: Widget = async (scene) => {
  const jobs = await scene.sql.query<Pick<JobRow, 'stage' | 'stages'> & { count: number }>(
    `select j.workflow_stage_key as stage, trade.workflow_stages as stages, count(*) as count
     from jobs j left join trade_configs trade on trade.id = j.trade_config_id
     where j.business_id = $1 and not ${isDone} group by 1, 2 order by 3 desc`,
    [scene.businessId],
  );
  const parts = new Map<string, DashboardPart>();
  for (const { count, ...job } of jobs) {
    const { label, color } = stageOf(job);
    parts.set(label, { label, color, count: count + (parts.get(label)?.count ?? 0) });
  }
  return { kind: 'breakdown', parts: [...parts.values()] };
};

export const schedulePlanner: Widget = async (scene) => ({
  kind: 'timeline',
  entries: (await findJobs(scene, BETWEEN, today(scene))).map(({ id, title, starts, customer }) => ({
    id,
    startMinutes: minutesSinceMidnight(starts ?? scene.day.startIso, scene.zone),
    title,
    subtitle: customer,
    route: `/job/${id}`,
  })),
});

const MOST_A_DAY = 3;

export const calendarGrid: Widget = async (scene) => {
  const { month, zone } = scene;
  const jobs = await findJobs(scene, BETWEEN, [month.startIso, month.endIsoExclusive]);
  const counts: Record<string, number> = {};
  const days: Record<string, { id: string; time: string; title: string; route: string }[]> = {};
  for (const { id, title, starts } of jobs) {
    if (!starts) continue;
    const day = zonedDateOf(starts, zone);
    counts[day] = (counts[day] ?? 0) + 1;
    days[day] ??= [];
    if (days[day].length < MOST_A_DAY) {
      days[day].push({ id, time: timeOf(starts, zone), title, route: `/job/${id}` });
    }
  }
  return {
    kind: 'calendar',
    monthStart: zonedDateOf(month.startIso, zone),
    today: scene.today,
    counts,
    days,
  };
};

export const jobsMap: Widget = async (scene) => {
  const jobs = await findJobs(scene, BETWEEN, today(scene));
  const people = scene.may('team:viewLocations') ? await positionsAtWork(scene.sql, scene.businessId) : [];
  return {
    kind: 'map',
    jobs: jobs.flatMap(({ id, title, customer, lat, lng }) =>
      lat === null || lng === null
        ? []
        : [{ id, lat, lng, label: title, detail: customer, route: `/job/${id}` }],
    ),
    people,
  };
};

const LATEST_FORMS = 200;

/** Checklists or safety forms of jobs in hand that have answers left to give. */
const unfinished =
  (table: 'job_checklists' | 'job_safety_forms', emptyKey: MessageKey): Widget =>
  async ({ sql, businessId, t }) => {
    const questions = table === 'job_checklists' ? 'items' : 'fields';
    const forms = await sql.query<{
      id: string;
      name: string;
      job: string;
      title: string;
      all: SafetyFormField[];
    }>(
      `select form.id, form.name, form.${questions} as all, j.id as job, j.title
       from ${table} form join jobs j on j.id = form.job_id
       left join trade_configs trade on trade.id = j.trade_config_id
       where form.business_id = $1 and not ${isDone}
       order by form.created_at desc, form.id limit ${LATEST_FORMS}`,
      [businessId],
    );
    const rows = forms.flatMap(({ id, name, job, title, all }) => {
      const answered = all.filter((field) => safetyFormAnswerValue(field) !== '').length;
      const isFinished = answered === all.length;
      const meta = `${answered}/${all.length}`;
      return isFinished ? [] : { id, title: name, subtitle: title, route: `/job/${job}`, meta };
    });
    return { kind: 'list', rows: rows.slice(0, MOST_ROWS), emptyText: t(emptyKey) };
  };

export const checklistsOverview = unfinished('job_checklists', 'dashboard.checklistsOverview.none');
export const safetyFormsOverview = unfinished('job_safety_forms', 'dashboard.safetyFormsOverview.none');

export const currentJobClock: Widget = async ({ sql, memberId }) => {
  const [entry] = await sql.query<{ job_id: string | null; title: string | null; number: number | null }>(
    `select job_id, title, number from time_entries left join jobs on jobs.id = job_id
     where team_member_id = $1 and clock_out is null order by clock_in desc limit 1`,
    [memberId],
  );
  return {
    kind: 'clock',
    open: entry !== undefined,
    jobId: entry?.job_id ?? null,
    jobTitle: entry?.title ?? null,
    jobNumber: entry?.number ?? null,
  };
};

const action =
  (labelKey: MessageKey, route: string): Widget =>
  async ({ t }) => ({ kind: 'action', label: t(labelKey), route });

export const quickNewJob = action('dashboard.widgets.quickNewJob', '/job/new');
export const quickNewEstimate = action('dashboard.widgets.quickNewEstimate', '/estimate/new');
export const quickNewInvoice = action('dashboard.widgets.quickNewInvoice', '/invoice/new');
export const quickNewCustomer = action('dashboard.widgets.quickNewCustomer', '/customer/new');
