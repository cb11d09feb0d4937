/*
 * Builds the texts that customers get about a visit. Both begin with the business name, shortened
 * by the same helper, and add an optional part only when there is something to say.
 */
import { roundHalfUp } from '../money';
import { firstUnits } from '../text';

/**
 * Counted in UTF-16 units, like a string's length.
 */
const LONGEST_NAME = 24;

/** Cuts a long business name between words: each character may cost another segment. */
function shortName(businessName: string): string {
  const name = businessName.trim();
  if (name.length <= LONGEST_NAME) return name;
  const start = firstUnits(name, LONGEST_NAME);
  // Without a space past the start there is no word to cut at, so the whole 24 units stay. Joining
  // marks left at the end go too: "Jones Plumbing &" becomes "Jones Plumbing".
  const lastSpace = start.lastIndexOf(' ');
  return start.slice(0, lastSpace > 0 ? lastSpace : undefined).replace(/[\s,;:&.-]+$/, '');
}

export function onMyWaySms({ businessName, etaMinutes = 0 }: { businessName: string; etaMinutes?: number }) {
  const eta = etaMinutes > 0 ? `, about ${roundHalfUp(etaMinutes)} minutes away` : '';
  return `${shortName(businessName)}: your technician is on the way${eta}.`;
}

export interface AppointmentReminder {
  businessName: string;
  /** As the customer is to read it. */
  scheduledFor: string;
  technicianName?: string | null;
}

export function appointmentReminderSms({ businessName, scheduledFor, technicianName }: AppointmentReminder) {
  // A blank name splits into one empty string, which leaves the sentence out.
  const [firstName] = (technicianName ?? '').trim().split(/\s+/);
  const visit = firstName ? ` ${firstName} is booked to visit.` : '';
  return `${shortName(businessName)}: reminder of your appointment ${scheduledFor}.${visit}`;
}
