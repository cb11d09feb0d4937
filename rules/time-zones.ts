/*
 * Builds the list of time zones to choose from and writes their labels. City and region are
 * derived from the IANA name once, when the module loads, with small tables for the names that
 * need another wording. Offsets are worked out at each call instead, since they change with
 * daylight saving. A zone is checked before its offset is asked for, and an unknown one is
 * labelled with its city alone.
 */
import { buildOnce } from './build-once';
import { twoDigits } from './text';
import { zoneNameOnDevice } from './zone-name';
import { type Instant, zoneOffsetMs } from './zoned-time';

export interface TimeZoneOption {
  /** The IANA name. */
  value: string;
  city: string;
  region: string;
}

/** The zones that the settings offer, roughly from west to east. */
export const TIMEZONE_VALUES = [
  'Pacific/Midway',
  'Pacific/Honolulu',
  'America/Anchorage',
  'America/Los_Angeles',
  'America/Vancouver',
  'America/Phoenix',
  'America/Denver',
  'America/Chicago',
  'America/Mexico_City',
  'America/New_York',
  'America/Toronto',
  'America/Bogota',
  'America/Halifax',
  'America/Santiago',
  'America/Sao_Paulo',
  'America/Argentina/Buenos_Aires',
  'Atlantic/Azores',
  'UTC',
  'Europe/London',
  'Europe/Dublin',
  'Europe/Lisbon',
  'Europe/Amsterdam',
  'Europe/Berlin',
  'Europe/Brussels',
  'Europe/Madrid',
  'Europe/Paris',
  'Europe/Rome',
  'Europe/Stockholm',
  'Europe/Vienna',
  'Europe/Warsaw',
  'Europe/Zurich',
  'Europe/Athens',
  'Europe/Bucharest',
  'Europe/Helsinki',
  'Europe/Kyiv',
  'Europe/Istanbul',
  'Europe/Moscow',
  'Africa/Casablanca',
  'Africa/Lagos',
  'Africa/Cairo',
  'Africa/Johannesburg',
  'Africa/Nairobi',
  'Asia/Jerusalem',
  'Asia/Riyadh',
  'Asia/Dubai',
  'Asia/Karachi',
  'Asia/Kolkata',
  'Asia/Dhaka',
  'Asia/Bangkok',
  'Asia/Jakarta',
  'Asia/Singapore',
  'Asia/Hong_Kong',
  'Asia/Shanghai',
  'Asia/Manila',
  'Asia/Tokyo',
  'Asia/Seoul',
  'Australia/Perth',
  'Australia/Adelaide',
  'Australia/Brisbane',
  'Australia/Sydney',
  'Australia/Melbourne',
  'Pacific/Auckland',
] as const;

const CITIES: Partial<Record<string, string>> = {
  'America/Bogota': 'Bogotá',
  'America/Sao_Paulo': 'São Paulo',
  'Asia/Kolkata': 'Mumbai / Kolkata',
};

const REGIONS: Partial<Record<string, string>> = { America: 'Americas', UTC: 'Universal' };

export const TIMEZONE_OPTIONS: readonly TimeZoneOption[] = TIMEZONE_VALUES.map((value) => {
  // The last part is the city: "America/Argentina/Buenos_Aires" gives "Buenos Aires" in
  // "Americas". "UTC" has no slash, so it serves as both area and place.
  const [area = value, ...places] = value.split('/');
  const place = places.at(-1) ?? value;
  return { value, city: CITIES[value] ?? place.replaceAll('_', ' '), region: REGIONS[area] ?? area };
});

const isKnownZone = buildOnce((name: string) => {
  try {
    // Intl throws a RangeError for a zone that it does not know, so building a formatter is the
    // test.
    return Boolean(new Intl.DateTimeFormat('en-US', { timeZone: zoneNameOnDevice(name) }));
  } catch {
    return false;
  }
});

/**
 * Null, undefined and "" are turned down before Intl is asked, as a missing zone there would mean
 * the device's own.
 */
export function isValidTimeZone(name?: string | null): name is string {
  return Boolean(name) && isKnownZone(name ?? '');
}

/** "UTC+05:30": what the zone's clocks are ahead at the moment; "" for an unknown zone. */
export function timezoneOffsetLabel(zone: string, at: Instant = Date.now()): string {
  if (!isValidTimeZone(zone)) return '';
  const minutes = zoneOffsetMs(at, zone) / 60_000;
  // Before standard time, offsets had seconds: no label can say those.
  if (minutes === 0 || !Number.isInteger(minutes)) return 'UTC+00:00';
  // Splits the absolute value, because rounding down a negative one would go an hour too far: −210
  // minutes must give 3 and 30, for "UTC-03:30".
  const hours = Math.floor(Math.abs(minutes) / 60);
  return `UTC${minutes < 0 ? '-' : '+'}${twoDigits(hours)}:${twoDigits(Math.abs(minutes) % 60)}`;
}

/**
 * Without a moment, the label shows the offset of now.
 */
export function timezoneLabel(option: TimeZoneOption, at?: Instant): string {
  const offset = timezoneOffsetLabel(option.value, at);
  return offset ? `${option.city} (${offset})` : option.city;
}
