import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { currentFix, preciseFix } from './location-fix';

const device = vi.hoisted(() => ({
  locationPermission: vi.fn(),
  askLocationPermission: vi.fn(),
  currentPosition: vi.fn(),
}));
vi.mock('@/platform/location', () => device);

const here = { latitude: 51.4545, longitude: -2.5879, accuracy: 12 };
const never = () => new Promise<never>(() => undefined);

beforeEach(() => {
  vi.useFakeTimers();
  device.locationPermission.mockReset().mockResolvedValue({ granted: true, canAsk: false });
  device.askLocationPermission.mockReset().mockResolvedValue({ granted: true, canAsk: false });
  device.currentPosition.mockReset().mockResolvedValue(here);
});
afterEach(() => vi.useRealTimers());

/** What the call has given after so many milliseconds. */
async function after<Answer>(milliseconds: number, call: Promise<Answer>): Promise<Answer | 'nothing yet'> {
  let answer: Answer | 'nothing yet' = 'nothing yet';
  void call.then((given) => {
    answer = given;
  });
  await vi.advanceTimersByTimeAsync(milliseconds);
  return answer;
}

test('a fix is the position, or the reason why there is none', async () => {
  expect(await after(0, currentFix())).toEqual({ latitude: here.latitude, longitude: here.longitude });
  expect(await after(0, preciseFix())).toEqual({ ok: true, fix: here });
  device.currentPosition.mockRejectedValue(new Error('Location is off'));
  expect(await after(0, currentFix())).toBeNull();
  expect(await after(0, preciseFix())).toEqual({ ok: false, reason: 'unavailable' });
});

test('only a call that may ask does, and only while the system would', async () => {
  device.locationPermission.mockResolvedValue({ granted: false, canAsk: true });
  expect(await after(0, currentFix())).toBeNull();
  expect(device.askLocationPermission).not.toHaveBeenCalled();
  expect(await after(0, currentFix({ promptIfNeeded: true }))).not.toBeNull();

  device.locationPermission.mockResolvedValue({ granted: false, canAsk: false });
  expect(await after(0, preciseFix())).toEqual({ ok: false, reason: 'denied' });
  expect(device.askLocationPermission).toHaveBeenCalledTimes(1);
});

test.each([
  ['position', 5000, 15_000],
  ['answer of the member', 6000, 16_000],
])('nobody waits for ever for the %s', async (missing, quick, precise) => {
  if (missing === 'position') device.currentPosition.mockImplementation(never);
  device.locationPermission.mockResolvedValue({ granted: missing === 'position', canAsk: true });
  device.askLocationPermission.mockImplementation(never);

  const fix = currentFix({ promptIfNeeded: true });
  expect(await after(quick - 1, fix)).toBe('nothing yet');
  expect(await after(1, fix)).toBeNull();
  const exact = preciseFix();
  expect(await after(precise - 1, exact)).toBe('nothing yet');
  expect(await after(1, exact)).toEqual({ ok: false, reason: 'unavailable' });
});
