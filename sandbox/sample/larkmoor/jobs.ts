/*
 * Turns the visits into one jobs row each and adds a single route row, which lists the visits that
 * priya has today by their start. Numbers come from a visit's place in the list, so the order of
 * the input matters: the third visit gets 4101 + 2 = 4103. Recent finished visits may also carry
 * two signatures, depending on the dice.
 */
import type { Calendar } from '../calendar';
import { signature } from '../pictures';
import { makeDice } from '../seeded';
import type { Rows } from '../store';
import { inBusiness, WORKFLOW } from './business';
import { memberId, TEAM } from './team';
import { isFinished, isRecent, type Visit } from './visits';

const FIRST_NUMBER = 4101;

export function makeJobs(calendar: Calendar, visits: readonly Visit[]): Rows {
  // The same dice decide whether a job is signed and which hand signs for the customer. The chance
  // stands behind isFinished and isRecent, so other visits use up no draw; moving it forward would
  // shift the draws of later visits.
  const dice = makeDice('jobs');
  const customersHands = ['first', 'second', 'third', 'fourth', 'fifth'].map(signature);
  const engineersHand = signature('engineer');

  const signOff = ({ slot, crew: [engineer], customer }: Visit) => {
    // Only the first of the crew signs. Null spreads to nothing, so without a slot or an engineer
    // the job row gets no signature keys.
    if (!slot || !engineer) return null;
    const signedAt = calendar.past(slot.end);
    return {
      customer_signature_name: customer.name,
      customer_signature_data: dice.pick(customersHands),
      customer_signed_at: signedAt,
      technician_signature_name: TEAM[engineer].name,
      technician_signature_data: engineersHand,
      technician_signed_at: signedAt,
    };
  };

  return {
    jobs: visits.map((visit, place) => ({
      id: visit.id,
      ...inBusiness,
      number: FIRST_NUMBER + place,
      title: visit.title,
      description: visit.text,
      trade_config_id: WORKFLOW,
      workflow_stage_key: visit.stage,
      scheduled_start: visit.slot?.start,
      scheduled_end: visit.slot?.end,
      is_arrival_window: visit.slot?.isWindow ?? false,
      customer_id: visit.customer.id,
      property_id: visit.site?.id,
      assigned_team_member_ids: visit.crew.map(memberId),
      source: visit.source,
      created_at: visit.bookedAt,
      ...(isFinished(visit) && isRecent(visit) && dice.chance(85) && signOff(visit)),
    })),
    // Priya has asked for her driving order already; the others can.
    route_optimizations: [
      {
        team_member_id: memberId('priya'),
        route_date: calendar.today,
        job_order: visits
          .filter(({ slot, crew }) => slot?.workday === 0 && crew.includes('priya'))
          .sort((a, b) => (a.slot?.start ?? '').localeCompare(b.slot?.start ?? ''))
          .map((visit) => visit.id),
        unrouted_job_ids: [],
        computed_at: calendar.ago(45),
      },
    ],
  };
}
