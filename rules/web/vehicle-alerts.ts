/*
 * Works out which insurance and services of a vehicle need attention. Days or miles left are
 * turned into a stage by one shared rule, and whatever is still too far off yields no alert. The
 * function keeps no state: the caller supplies the day and the odometer reading, and can build a
 * key from each alert to tell it from others.
 */
import { daysBetween } from '../days-between';

export const EXPIRY_NOTICE_DAYS = 30;
export const SERVICE_NOTICE_MILES = 500;

export interface VehicleState {
  /**
   * The end dates are compared as text, which finds the latest only while they are written year
   * first, as in "2027-03-31".
   */
  policies: readonly { id: string; provider: string; coverageEndsAt: string }[];
  maintenance: readonly {
    id: string;
    description: string;
    nextServiceDueDate?: string | null;
    nextServiceDueMileage?: number | null;
  }[];
  odometer: number | null;
  today: string;
}

export interface VehicleAlert {
  kind: 'insurance' | 'service_date' | 'service_mileage';
  stage: 'overdue' | 'due' | 'upcoming';
  /** The policy or the maintenance record. */
  referenceId: string;
  detail: string;
}

/** What needs attention on the day: the insurance first, then each service by its date and its mileage. */
export function vehicleAlerts({ policies, maintenance, odometer, today }: VehicleState): VehicleAlert[] {
  const dateStage = (day: string) => stageOf(daysBetween(today, day), EXPIRY_NOTICE_DAYS);
  // Gives a list of one or none, so that the results can be joined without checking for gaps.
  const alert = (
    kind: VehicleAlert['kind'],
    referenceId: string,
    stage: VehicleAlert['stage'] | null,
    detail: string,
  ) => (stage ? [{ kind, stage, referenceId, detail }] : []);

  // A newer policy replaces those before it.
  const policy = policies.reduce<VehicleState['policies'][number] | null>(
    (latest, next) => (latest && latest.coverageEndsAt >= next.coverageEndsAt ? latest : next),
    null,
  );
  // Only the policy that ends last is looked at, so an expired one raises nothing once a later one
  // exists.
  const insurance = policy
    ? alert(
        'insurance',
        policy.id,
        dateStage(policy.coverageEndsAt),
        `${policy.provider} — ${policy.coverageEndsAt}`,
      )
    : [];
  const services = maintenance.flatMap((record) => {
    const { id, description, nextServiceDueDate: day, nextServiceDueMileage: mileage } = record;
    const byDate = day ? alert('service_date', id, dateStage(day), `${description} — due ${day}`) : [];
    // The loose comparison catches undefined as well as null, yet lets a mileage of 0 through.
    if (mileage == null || odometer === null) return byDate;
    // With 10,000 on the clock, a service at 10,500 has 500 left and is upcoming; at 10,501 it
    // gives nothing.
    const stage = stageOf(mileage - odometer, SERVICE_NOTICE_MILES);
    const detail = `${description} — due at ${grouped(mileage)}, now ${grouped(odometer)}`;
    return [...byDate, ...alert('service_mileage', id, stage, detail)];
  });
  return [...insurance, ...services];
}

/** Each stage of a thing is an alert of its own. */
export function vehicleAlertKey(vehicleId: string, alert: VehicleAlert): string {
  return [vehicleId, alert.kind, alert.referenceId, alert.stage].join(':');
}

/**
 * The fixed locale writes 10000 as "10,000" wherever the code runs.
 */
const grouped = (miles: number) => miles.toLocaleString('en-US');

/**
 * Takes days or miles alike; the notice itself is included, and null means nothing to report yet.
 */
function stageOf(left: number, notice: number): VehicleAlert['stage'] | null {
  if (left < 0) return 'overdue';
  if (left === 0) return 'due';
  return left <= notice ? 'upcoming' : null;
}
