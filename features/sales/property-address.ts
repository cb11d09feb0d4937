import { z } from 'zod';

const text = z.string().optional().catch(undefined);
const coordinate = z.number().optional().catch(undefined);

const addressSchema = z
  .object({
    line1: text,
    line2: text,
    city: text,
    region: text,
    postalCode: text,
    country: text,
    lat: coordinate,
    lng: coordinate,
  })
  .nullable()
  .catch(null);

/** Where a customer's site is, as stored with it; old rows may lack any part. */
export type PropertyAddress = NonNullable<z.infer<typeof addressSchema>>;

export const readAddress = (stored: unknown): PropertyAddress | null => addressSchema.parse(stored);

/** Street, town and postcode in one line; null when none of them is known. */
export function shortAddress(address: PropertyAddress | null): string | null {
  const parts = [address?.line1, address?.city, address?.postalCode].filter((part) => part?.trim());
  return parts.join(', ') || null;
}

/** What a map is asked for: the place itself where it is known, else the address; null without an address. */
export function mapQuery(address: PropertyAddress | null): string | null {
  const { lat, lng } = address ?? {};
  const written = shortAddress(address);
  return written && lat !== undefined && lng !== undefined ? `${lat},${lng}` : written;
}
