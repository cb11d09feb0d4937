import { MINUTE_MS, minutesSinceMidnight, zonedDateOf } from '@/rules';
import type { JobDetail, JobForm } from '../job-detail';
import { endOfSlot, type Slot, toLocalDateTime } from './local-date-time';

/** What can be changed on a job, as its form shows it. */
export interface JobFields {
  title: string;
  details: string;
  slot: Slot;
  isArrivalWindow: boolean;
  propertyId: string | null;
}

const HOUR = 60;

export function fieldsOf(job: JobDetail, businessZone: string): JobFields {
  return {
    title: job.title,
    details: job.description ?? '',
    slot: slotOf(job, businessZone),
    isArrivalWindow: job.isArrivalWindow,
    propertyId: job.propertyId,
  };
}

function slotOf({ scheduledStart, scheduledEnd }: JobDetail, businessZone: string): Slot {
  const day = zonedDateOf(scheduledStart ?? '', businessZone);
  if (!scheduledStart || !day) return { day: null, minutes: null, durationMinutes: HOUR };
  const length = Math.round((Date.parse(scheduledEnd ?? '') - Date.parse(scheduledStart)) / MINUTE_MS);
  return {
    day,
    minutes: minutesSinceMidnight(scheduledStart, businessZone),
    durationMinutes: length > 0 ? length : HOUR,
  };
}

export function toJobForm(fields: JobFields, assignedIds: string[], businessZone: string): JobForm {
  const { day, minutes, durationMinutes } = fields.slot;
  return {
    title: fields.title.trim(),
    description: fields.details.trim() || undefined,
    scheduledStartLocal: toLocalDateTime(day, minutes),
    scheduledEndLocal: endOfSlot(day, minutes, durationMinutes, businessZone),
    isArrivalWindow: fields.isArrivalWindow,
    propertyId: fields.propertyId,
    assignedTeamMemberIds: assignedIds,
  };
}
