/** Phones with zone data from before 2022 know Kyiv only as "Kiev"; newer ones still know that name too. */
const EARLIER_NAMES = new Map([['Europe/Kyiv', 'Europe/Kiev']]);

/** The name under which every device knows the time zone. */
export function zoneNameOnDevice(zone: string): string {
  return EARLIER_NAMES.get(zone) ?? zone;
}
