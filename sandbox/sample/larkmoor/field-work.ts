/*
 * Derives from the visits what was recorded on site: notes, checklists, safety forms, an
 * attachment and photos. How far a visit has got decides how much there is, from blank forms
 * before the engineer arrives to fully answered ones afterwards. Files are put into storage while
 * the rows are being made, through one helper that also returns the path for the row. Ids are
 * built from the visit's id, so they stay tied to their job.
 */
import { addMinutes } from '@/rules';
import type { Bucket, Storage, StoredFile } from '../../storage';
import type { Calendar } from '../calendar';
import { photoOf, signature } from '../pictures';
import type { Rows, UserIds } from '../store';
import { BUSINESS, id, inBusiness } from './business';
import { CHECKLISTS, fillIn, SAFETY_FORMS } from './forms';
import { emailOf, TEAM } from './team';
import { isFinished, isRecent, type Visit } from './visits';

const HOUSE_RULES = `Oak House Dental Practice

1. Report to reception and sign the book.
2. The plant room stays locked. The practice manager comes with you.
3. No drilling while patients are being treated.
`;

/** What is recorded on site: notes, answers and photos. */
export function makeFieldWork(
  calendar: Calendar,
  visits: readonly Visit[],
  users: UserIds,
  storage: Storage,
): Rows {
  // One signature serves every finished form.
  const drawing = { signatureData: signature('engineer') };
  // Stores the file and hands back its path, so that row and file can't disagree. The name must be
  // unique within a bucket and visit, since nothing else tells two paths apart.
  const keep = (bucket: Bucket, visit: Visit, name: string, file: StoredFile) => {
    const path = `${BUSINESS}/${visit.id}/${name}`;
    storage.put(bucket, path, file);
    return path;
  };
  // Counts back from the end of the slot, or from the booking when there is no slot. Notes pass 25
  // - 10 * place, so for a slot that ends at 12:00 the first is reckoned at 11:35 and the second
  // at 11:45. From the fourth on the number is negative and the time falls after the end.
  const whenDone = ({ slot, bookedAt }: Visit, minutesBefore: number) =>
    calendar.past(addMinutes(slot?.end ?? bookedAt, -minutesBefore), minutesBefore);
  // Photos are limited to recent visits that have got beyond 'scheduled'; notes and forms are made
  // for older ones too.
  const pictured = visits.filter((visit) => isRecent(visit) && visit.stage !== 'scheduled');

  return {
    job_notes: visits.flatMap((visit) =>
      (visit.notes ?? []).map((body, place) => {
        // The first of the crew signs the note. The default steps in when the crew is empty.
        const [writer = 'sam'] = visit.crew;
        return {
          id: id('note', visit.id, place),
          ...inBusiness,
          job_id: visit.id,
          author_id: users[emailOf(writer)],
          author_name: TEAM[writer].name,
          body,
          created_at: whenDone(visit, 25 - 10 * place),
        };
      }),
    ),
    job_checklists: visits.flatMap((visit) => {
      // An empty array makes flatMap leave the visit out.
      if (!visit.work.checklist) return [];
      const { name, questions } = CHECKLISTS[visit.work.checklist];
      const items = fillIn(questions, answeredOf(visit, questions.length));
      return {
        id: id('checklist', visit.id),
        ...inBusiness,
        job_id: visit.id,
        name,
        items,
        created_at: visit.bookedAt,
      };
    }),
    job_safety_forms: visits.flatMap((visit) => {
      // The site is required as well, because the form's place is taken from its address.
      if (!visit.work.form || !visit.site) return [];
      const { name, questions } = SAFETY_FORMS[visit.work.form];
      const { lat, lng } = visit.site.address;
      // False until the visit is finished, and because of the && the photo isn't stored before
      // then either.
      const answers = isFinished(visit) && {
        drawing,
        photo: { photoStoragePath: keep('safety-form-photos', visit, 'plate.png', photoOf('newBoiler')) },
        place: { gpsLat: lat, gpsLng: lng, gpsAccuracy: 8 },
      };
      // The || turns that false into undefined, which is what fillIn takes for no answers of the
      // job. On site, 5 of the 10 gas safety questions are answered, and those that need the job's
      // own answers come later in the list.
      const fields = fillIn(questions, answeredOf(visit, questions.length), answers || undefined);
      return {
        id: id('safety form', visit.id),
        ...inBusiness,
        job_id: visit.id,
        name,
        fields,
        created_at: visit.bookedAt,
      };
    }),
    job_attachments: visits.flatMap((visit) => {
      // Just one visit has an attachment. Its id is rebuilt from the same parts, so if that visit
      // is moved to another time or engineer, the attachment silently disappears.
      if (visit.id !== id('job', 'today', 'tom', '11:15')) return [];
      const name = 'House rules for contractors.txt';
      const file = { bytes: new TextEncoder().encode(HOUSE_RULES), type: 'text/plain; charset=utf-8' };
      return {
        id: id('attachment', visit.id),
        job_id: visit.id,
        name,
        storage_path: keep('job-attachments', visit, name, file),
        content_type: 'text/plain',
        created_at: visit.bookedAt,
      };
    }),
    job_photos: pictured.flatMap((visit) =>
      (visit.work.photos ?? []).flatMap((scene, place) => {
        // The stage is part of both the id and the file name, so a work can have two scenes at
        // most: a third would be a second 'after' with the same id and path.
        const stage = place === 0 ? 'before' : 'after';
        // A visit still under way shows its first photo and not yet the result.
        if (stage === 'after' && !isFinished(visit)) return [];
        return {
          id: id('photo', visit.id, stage),
          job_id: visit.id,
          storage_path: keep('job-photos', visit, `${stage}.png`, photoOf(scene)),
          caption: place === 0 ? null : visit.title,
          photo_stage: stage,
          created_at: whenDone(visit, place === 0 ? 40 : 10),
        };
      }),
    ),
  };
}

/** All questions of a finished job, half of them while the engineer is there, before that none. */
function answeredOf(visit: Visit, questions: number): number {
  if (isFinished(visit)) return questions;
  // Rounded down, so an odd number of questions leaves the larger half open: 7 would give 3.
  return visit.stage === 'on_site' ? Math.floor(questions / 2) : 0;
}
