import { supabase } from '../backend';
import { isRowId } from '../operation-ids';
import { checkInserted, dataOf } from './backend-answer';
import type { OperationPayloads } from './item';
import { NothingMatched } from './operation-errors';

/** How far apart two times may lie and still mean the same tap: phone and service keep their own time. */
const SAME_TAP = 300_000;

/** Ends the member's running entry, if there is one, and begins the next. */
export async function switchTime(payload: OperationPayloads['time-switch'], id: string): Promise<void> {
  const { businessId, teamMemberId, jobId, entryType, latitude, longitude, at } = payload;
  if (isRowId(id) && dataOf(await entries().select('id').eq('id', id).maybeSingle())) return;

  const running = dataOf(
    await entries()
      .select('id, clock_in')
      .match({ business_id: businessId, team_member_id: teamMemberId })
      .is('clock_out', null)
      .order('clock_in', { ascending: false })
      .limit(1)
      .maybeSingle(),
  );
  if (running) {
    // A tap that arrives late must not end what the member has begun since.
    if (at && Date.parse(running.clock_in) > Date.parse(at) + SAME_TAP) throw alreadyClosed();
    const row = { id: running.id, business_id: businessId };
    dataOf(await entries().update(closing(payload)).match(row).is('clock_out', null));
  }
  checkInserted(
    await entries().insert({
      ...(isRowId(id) && { id }),
      business_id: businessId,
      team_member_id: teamMemberId,
      job_id: jobId ?? null,
      entry_type: entryType,
      ...(at && { clock_in: at }),
      clock_in_latitude: latitude,
      clock_in_longitude: longitude,
    }),
  );
}

/** Ends all running entries of the member. */
export async function clockOut(payload: OperationPayloads['time-clock-out']): Promise<void> {
  const member = { business_id: payload.businessId, team_member_id: payload.teamMemberId };
  const tap = timesAround(payload.at);

  let closed = entries().update(closing(payload)).match(member).is('clock_out', null);
  if (tap) closed = closed.lte('clock_in', tap.latest);
  if (dataOf(await closed.select('id')).length > 0) return;

  // An earlier attempt, whose answer was lost, may have done it.
  if (tap) {
    const done = entries().select('id').match(member).limit(1);
    const { earliest, latest } = tap;
    if (dataOf(await done.gte('clock_out', earliest).lte('clock_out', latest)).length > 0) return;
  }
  throw alreadyClosed();
}

const entries = () => supabase.from('time_entries');

const closing = ({ at, latitude, longitude }: OperationPayloads['time-clock-out']) => ({
  clock_out: at ?? new Date().toISOString(),
  clock_out_latitude: latitude,
  clock_out_longitude: longitude,
});

function timesAround(at: string | null): { earliest: string; latest: string } | null {
  const moment = at ? Date.parse(at) : Number.NaN;
  if (Number.isNaN(moment)) return null;
  return {
    earliest: new Date(moment - SAME_TAP).toISOString(),
    latest: new Date(moment + SAME_TAP).toISOString(),
  };
}

const alreadyClosed = () =>
  new NothingMatched(
    'That stretch was already closed, so this was left alone.',
    'mobile.queue.stretchClosed',
  );
