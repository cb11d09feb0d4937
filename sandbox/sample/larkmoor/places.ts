/*
 * Makes up addresses in Bristol for a given district and first line. The district fixes the first
 * half of the postcode and a middle point, and the dice supply the rest, so the same dice in the
 * same state lead to the same address.
 */
import type { Dice } from '../seeded';

/** Parts of the city: their postcode's first half and their middle. */
const DISTRICTS = {
  Clifton: ['BS8', 51.4565, -2.6175],
  Redland: ['BS6', 51.4695, -2.6015],
  Henleaze: ['BS9', 51.4905, -2.6085],
  Westbury: ['BS9', 51.4935, -2.6205],
  Bishopston: ['BS7', 51.4765, -2.5885],
  Horfield: ['BS7', 51.4885, -2.5835],
  Fishponds: ['BS16', 51.4795, -2.5275],
  Easton: ['BS5', 51.4635, -2.5645],
  'St George': ['BS5', 51.4605, -2.5425],
  Kingswood: ['BS15', 51.4615, -2.5065],
  Hanham: ['BS15', 51.4445, -2.5125],
  Brislington: ['BS4', 51.4345, -2.5445],
  Knowle: ['BS4', 51.4285, -2.5735],
  Totterdown: ['BS4', 51.4405, -2.5785],
  Bedminster: ['BS3', 51.4375, -2.5985],
  Southville: ['BS3', 51.4405, -2.6085],
} as const;
export type District = keyof typeof DISTRICTS;
/**
 * Object.keys gives plain strings; the cast holds because the table is a constant with no other
 * keys.
 */
export const DISTRICT_NAMES = Object.keys(DISTRICTS) as District[];

/** Made up, so that nobody lives there; nor does any real postcode end in one of the letters below. */
export const STREETS = [
  'Alderhay Road',
  'Bellwether Street',
  'Candle Lane',
  'Coldharrow Lane',
  'Drover’s Rise',
  'Fuller’s Hay',
  'Gorse Bank',
  'Hazelcombe Avenue',
  'Kettle Close',
  'Larkfield Road',
  'Marlpit Terrace',
  'Osier Walk',
  'Plumtree Rise',
  'Quarrel Street',
  'Rookery Gardens',
  'Saddler’s Row',
  'Thimble Street',
  'Tinker’s Yard',
  'Upper Withy Road',
  'Wharfinger Road',
];
const UNUSED_LETTERS = ['C', 'I', 'K', 'M', 'O', 'V'];

export function addressIn(district: District, line1: string, dice: Dice) {
  const [outward, lat, lng] = DISTRICTS[district];
  // Three draws here and two more for the position below. Their number and order decide what the
  // caller's next draw gives.
  const inward = `${dice.between(1, 9)}${dice.pick(UNUSED_LETTERS)}${dice.pick(UNUSED_LETTERS)}`;
  // The reach is in steps of 0.00001 degrees: 300 is up to 0.003 of latitude, 450 up to 0.0045 of
  // longitude. A degree of longitude is shorter this far north, so both come to a little over 300
  // metres. Rounding to five places drops the noise of the division.
  const near = (middle: number, reach: number) =>
    Number((middle + dice.between(-reach, reach) / 100_000).toFixed(5));
  return {
    line1,
    line2: district,
    city: 'Bristol',
    region: '',
    postalCode: `${outward} ${inward}`,
    country: 'GB',
    lat: near(lat, 300),
    lng: near(lng, 450),
  };
}
export type Address = ReturnType<typeof addressIn>;
