import { checkInserted, dataOf, supabase } from '../backend';
import { isRowId } from '../operation-ids';
import { isForGoneJob } from './gone-job';
import type { OperationPayloads } from './item';
import { NothingMatched } from './operation-errors';

/** How far apart two times may lie and still mean the same tap: phone and service keep their own time. */
const SAME_TAP = 300_000;

type Switch = OperationPayloads['time-switch'];
type ClockOut = OperationPayloads['time-clock-out'];

interface Stretch {
  id: string;
  clock_in: string;
  clock_out: string | null;
}

/** Ends the member's running entry, if there is one, and begins the next. */
export async function switchTime(payload: Switch, id: string, signal: AbortSignal): Promise<void> {
  const { at, since } = payload;
  const known = isRowId(id) && entries().select('id').eq('id', id).abortSignal(signal).maybeSingle();
  if (known && dataOf(await known)) return;

  const [running] = await openEntries(payload, signal, 1);
  // A tap that arrives late must not end what somebody has begun since.
  if (running && at && Date.parse(running.clock_in) > Date.parse(at) + SAME_TAP) throw alreadyClosed();
  if (running) await end(running, payload, signal);
  await endWhatLaterTapsEnded(payload, signal);

  const begin = at && latest(at, running?.clock_in);
  const entry = {
    ...(isRowId(id) && { id }),
    business_id: payload.businessId,
    team_member_id: payload.teamMemberId,
    job_id: payload.jobId ?? null,
    entry_type: payload.entryType,
    ...(begin && { clock_in: begin }),
    ...(begin && since && { clock_out: latest(since.at, begin) }),
    clock_in_latitude: payload.latitude,
    clock_in_longitude: payload.longitude,
  };
  const inserted = await entries().insert(entry).abortSignal(signal);
  if (entry.job_id && (await isForGoneJob(inserted.error, entry.job_id, signal))) {
    // The member has worked these hours, whatever the office did with the job meanwhile.
    checkInserted(
      await entries()
        .insert({ ...entry, job_id: null })
        .abortSignal(signal),
    );
  } else checkInserted(inserted);
}

/** Ends all running entries of the member. */
export async function clockOut(payload: ClockOut, signal: AbortSignal): Promise<void> {
  const { since } = payload;
  const at = payload.at ?? new Date().toISOString();

  let closed = entries().update(closing(payload, at)).match(ofMember(payload)).is('clock_out', null);
  if (since) closed = closed.not('id', 'in', `(${since.begun.join()})`);
  const ended = dataOf(await closed.lte('clock_in', at).select('id').abortSignal(signal)).length;

  // Where the phone's clock is slow, the running entry seems to begin after the tap.
  const begunLater = ended > 0 ? [] : await openEntries(payload, signal);
  const justBegun = begunLater.filter(({ clock_in }) => !payload.at || isSameTap(clock_in, at));
  for (const entry of justBegun) await end(entry, payload, signal);

  const shortened = await endWhatLaterTapsEnded(payload, signal);
  if (ended + justBegun.length + shortened > 0) return;

  // An earlier attempt, whose answer was lost, may have done it.
  if (payload.at) {
    const done = entries().select('id').match(ofMember(payload)).limit(1);
    const { earliest, latest } = timesAround(at);
    const around = done.gte('clock_out', earliest).lte('clock_out', latest);
    if (dataOf(await around.abortSignal(signal)).length > 0) return;
  }
  throw alreadyClosed();
}

const entries = () => supabase.from('time_entries');

const ofMember = ({ businessId, teamMemberId }: ClockOut) => ({
  business_id: businessId,
  team_member_id: teamMemberId,
});

/** The member's running entries, the newest first, without those that a later tap of this phone has begun. */
async function openEntries(payload: ClockOut, signal: AbortSignal, limit = 100): Promise<Stretch[]> {
  const { since } = payload;
  let open = entries().select('id, clock_in, clock_out').match(ofMember(payload)).is('clock_out', null);
  if (since) open = open.not('id', 'in', `(${since.begun.join()})`);
  return dataOf(await open.order('clock_in', { ascending: false }).limit(limit).abortSignal(signal));
}

/**
 * A tap that was held up while later ones were sent: what ran until the first of those ends at this tap's own
 * time, as it would have. Gives how many entries that changes.
 */
async function endWhatLaterTapsEnded(payload: ClockOut, signal: AbortSignal): Promise<number> {
  const { at, since } = payload;
  if (!at || !since) return 0;
  const { earliest, latest } = timesAround(since.at);
  const ranOn = entries()
    .select('id, clock_in, clock_out')
    .match(ofMember(payload))
    .lte('clock_in', at)
    .gt('clock_out', at)
    .gte('clock_out', earliest)
    .lte('clock_out', latest);
  const found = dataOf(await ranOn.abortSignal(signal));
  for (const entry of found) await end(entry, payload, signal);
  return found.length;
}

/** Ends the entry at the tap, but never before it began, and only if nobody has changed its end meanwhile. */
async function end(entry: Stretch, payload: ClockOut, signal: AbortSignal): Promise<void> {
  const at = latest(payload.at ?? new Date().toISOString(), entry.clock_in);
  const ending = entries()
    .update(closing(payload, at))
    .match({ id: entry.id, business_id: payload.businessId });
  const { clock_out } = entry;
  const unchanged = clock_out ? ending.eq('clock_out', clock_out) : ending.is('clock_out', null);
  dataOf(await unchanged.abortSignal(signal));
}

const closing = ({ latitude, longitude }: ClockOut, at: string) => ({
  clock_out: at,
  clock_out_latitude: latitude,
  clock_out_longitude: longitude,
});

const latest = (one: string, other = one): string => (Date.parse(other) > Date.parse(one) ? other : one);

const isSameTap = (one: string, other: string) => Date.parse(one) - Date.parse(other) <= SAME_TAP;

function timesAround(at: string): { earliest: string; latest: string } {
  const moment = Date.parse(at);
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
