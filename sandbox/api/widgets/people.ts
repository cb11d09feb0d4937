/*
 * Builds the dashboard widgets about a business's people: its team, its customers, and the
 * messages and notifications waiting for the person looking. findTeam reads the active members
 * along with today's leave and work, and three widgets filter or count its result. The others run
 * a query of their own; the one for messages goes by member, the one for notifications by user and
 * business.
 */
import { message } from '@/i18n';
import { type LeaveWindow, leaveCoversMoment } from '@/rules';
import { MOST_ROWS, type Scene, type Widget } from './scene';

/**
 * Both flags speak of today: isOff comes from approved leave, hasWork from a job that starts
 * within the day.
 */
interface Colleague {
  id: string;
  name: string;
  role: string;
  isOff: boolean;
  hasWork: boolean;
}

async function findTeam({ sql, businessId, today, day }: Scene): Promise<Colleague[]> {
  // Leave arrives as one JSON array per member, with '[]' in place of null so that some() below
  // has a list to walk. Its keys are spelled as LeaveWindow expects. The alias "hasWork" is quoted
  // because Postgres would otherwise fold it to lower case. A job that began yesterday and runs on
  // does not count as work today.
  const team = await sql.query<Omit<Colleague, 'isOff'> & { leave: LeaveWindow[] }>(
    `select id, full_name as name, role,
       (select coalesce(jsonb_agg(jsonb_build_object('startDate', start_date, 'endDate', end_date,
          'startTime', start_time, 'endTime', end_time)), '[]')
        from time_off_requests where team_member_id = member.id and status = 'approved') as leave,
       exists (
         select from jobs where business_id = $1 and member.id = any (assigned_team_member_ids)
           and scheduled_start >= $2 and scheduled_start < $3
       ) as "hasWork"
     from team_members member where business_id = $1 and is_active order by full_name, id`,
    [businessId, day.startIso, day.endIsoExclusive],
  );
  // Takes the raw leave out of the result and leaves a plain yes or no.
  return team.map(({ leave, ...member }) => ({
    ...member,
    isOff: leave.some((off) => leaveCoversMoment(off, today, null)),
  }));
}

export const technicianUtilization: Widget = async (scene) => {
  const team = (await findTeam(scene)).filter(({ role }) => role === 'technician');
  const working = team.filter(({ hasWork }) => hasWork).length;
  // With 3 of 4 technicians on a job this gives 75. A team without technicians gives 0, since 0 /
  // 0 would be NaN. Technicians on leave stay in the total.
  const percent = team.length > 0 ? (100 * working) / team.length : 0;
  return {
    kind: 'stat',
    value: percent,
    format: 'percent',
    caption: scene.t('dashboard.techniciansWorkingBasis', { working, total: team.length }),
    meterPercent: percent,
  };
};

export const activeEmployeesToday: Widget = async (scene) => {
  // Being there means not being on leave; whether the member has a job today plays no part.
  const there = (await findTeam(scene)).filter(({ isOff }) => !isOff);
  // Names take little room, so this list holds twice the usual 5 rows, in the name order of the
  // query.
  return {
    kind: 'list',
    rows: there.slice(0, 2 * MOST_ROWS).map(({ id, name }) => ({ id, title: name, route: `/team/${id}` })),
    emptyText: scene.t('dashboard.noOneScheduledToday'),
  };
};

export const teamOverview: Widget = async (scene) => {
  const team = await findTeam(scene);
  // The first figure includes members who are on leave; the second says how many of them those
  // are.
  return {
    kind: 'figures',
    figures: [
      { label: message('dashboard.teamOverview.activeMembers'), value: team.length },
      {
        label: message('dashboard.teamOverview.onVacationToday'),
        value: team.filter(({ isOff }) => isOff).length,
      },
    ],
  };
};

export const customersCount: Widget = async ({ sql, businessId }) => {
  // A deleted customer keeps its row with deleted_at set, so the filter is what leaves it out of
  // the count.
  const [customers] = await sql.query<{ count: number }>(
    `select count(*) as count from customers where business_id = $1 and deleted_at is null`,
    [businessId],
  );
  return { kind: 'stat', value: customers?.count ?? 0 };
};

export const unreadMessages: Widget = async ({ sql, memberId, t }) => {
  // Unread are messages from others since the member last read the channel. A channel not yet
  // opened has no last_read_at, and '-infinity' makes its whole history count; comparing with null
  // would match nothing. The text shown is the channel's latest message, which also sets the order
  // of the list.
  const channels = await sql.query<{
    id: string;
    name: string | null;
    sender: string;
    body: string;
    unread: number;
  }>(
    `select channel.id, channel.name, unread.count as unread, last.body, last.sender
     from chat_channel_members seen join chat_channels channel on channel.id = seen.channel_id
     cross join lateral (
       select count(*) as count from chat_messages where channel_id = channel.id and sender_id <> $1
         and created_at > coalesce(seen.last_read_at, '-infinity')
     ) unread
     cross join lateral (
       select body, full_name as sender, chat_messages.created_at
       from chat_messages join team_members on team_members.id = sender_id
       where channel_id = channel.id order by chat_messages.created_at desc limit 1
     ) last
     where seen.team_member_id = $1 and unread.count > 0 order by last.created_at desc limit ${MOST_ROWS}`,
    [memberId],
  );
  return {
    kind: 'list',
    rows: channels.map(({ id, name, sender, body, unread }) => ({
      id,
      title: name ?? sender,
      subtitle: body,
      route: `/message/${id}`,
      meta: String(unread),
    })),
    emptyText: t('dashboard.noUnreadMessages'),
  };
};

export const notifications: Widget = async ({ sql, businessId, userId, t }) => {
  // The id settles the order of notifications created at the same moment, so the cut at the limit
  // does not vary.
  const news = await sql.query<{ id: string; title: string; body: string | null; isNew: boolean }>(
    `select id, title, body, read_at is null as "isNew" from notifications
     where business_id = $1 and user_id = $2 order by created_at desc, id limit ${MOST_ROWS}`,
    [businessId, userId],
  );
  return {
    kind: 'list',
    rows: news.map(({ id, title, body, isNew }) => ({
      id,
      title,
      subtitle: body,
      route: '/notifications',
      badge: isNew ? t('dashboard.notificationsPanel.new') : null,
    })),
    emptyText: t('dashboard.notificationsPanel.empty'),
  };
};
