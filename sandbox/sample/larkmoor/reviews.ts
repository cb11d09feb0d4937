/*
 * Picks some of the finished visits by dice and gives each a review from a fixed list. The texts
 * are dealt in turn, not drawn, so the mix of ratings stays as written however the dice fall. Each
 * review is dated from the end of its visit.
 */
import { addMinutes } from '@/rules';
import type { Calendar } from '../calendar';
import { makeDice } from '../seeded';
import type { Rows } from '../store';
import { id, inBusiness } from './business';
import { isFinished, type Visit } from './visits';

/**
 * Handed out from the top and started again after the last, so the order decides which ratings
 * show up when there are few reviews.
 */
const REVIEWS: [rating: number, comment: string | null][] = [
  [5, 'On time, friendly, and the floor was cleaner than before.'],
  [5, 'Explained everything twice without sighing once.'],
  [5, null],
  [4, 'Good work. The text said nine, it was ten past.'],
  [5, 'Third year with them. Would not let anybody else near the boiler.'],
  [5, 'Came on a Sunday evening and would not even take a biscuit.'],
  [3, 'Work is fine, but the invoice had the wrong address and took two calls to sort out.'],
  [5, 'The apprentice knew more than the last three plumbers together.'],
  [4, null],
  [5, 'Warm radiators in every room for the first time since we moved in.'],
  [2, 'Had to come back for a part that was not in the van. Two half days off work for one valve.'],
  [5, 'Fair price, and they said so when a repair was not worth it.'],
  [4, 'Neat pipework. My husband took photos of it.'],
  [5, null],
  [1, 'Nobody came and nobody rang. They apologised and did the work free of charge later.'],
  [5, 'Reliable. Records arrive the same day, which is all that a landlord wants.'],
];

/** Every tenth finished job or so was worth a word to its customer. */
export function makeReviews(calendar: Calendar, visits: readonly Visit[]): Rows {
  const dice = makeDice('reviews');
  // The chance is rolled last, so visits that are unfinished or have no slot use up no draw. All
  // these rolls are over before the first delay is drawn below, which lies between one hour and
  // fifty.
  const reviewed = visits.filter((visit) => isFinished(visit) && visit.slot && dice.chance(11));
  return {
    reviews: reviewed.map((visit, place) => {
      // The remainder stays inside the list: with 16 entries, place 17 takes the second. The
      // fallback would only matter for an empty list, but the type asks for it.
      const [rating, comment] = REVIEWS[place % REVIEWS.length] ?? [5, null];
      return {
        id: id('review', visit.id),
        ...inBusiness,
        rating,
        comment,
        customer_id: visit.customer.id,
        created_at: calendar.past(
          addMinutes(visit.slot?.end ?? visit.bookedAt, dice.between(60, 3000)),
          40 + place,
        ),
      };
    }),
  };
}
