/*
 * Checks the arithmetic that places points in a frame, then the two map components rendered around
 * it. The native map is replaced by plain elements that expose what the component passes down, so
 * that tests can read tracking flags, press callouts and count camera moves. Online state and
 * timers are global and are put back after each test.
 */
import { onlineManager } from '@tanstack/react-query';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import type { NativeMap } from '@/platform/native-map';
import { lightPalette as palette } from '../theme/theme';
import { placeInFrame, regionOf } from './map-projection';
import { NativePinMap } from './native-pin-map';
import { PinMap } from './pin-map';

// The expected notes are in English, so the session is fixed to that language.
vi.mock('@/data/session', () => ({ useSession: () => ({ language: 'en' }) }));
// Without this, the offline tests would leave later ones without a map, and fake timers would
// outlive the test that needs them.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  onlineManager.setOnline(true);
});

/**
 * Pins lie at 0, 0 unless a test is about their place.
 */
const pin = (id: string, lat = 0, lng = 0) => ({ id, lat, lng, label: `Pin ${id}` });

test.each([
  [
    'two points a degree apart',
    [
      [0, 0],
      [0, 1],
    ],
    [
      [89, 110],
      [271, 110],
    ],
  ],
  ['one point', [[52, 13]], [[180, 110]]],
  [
    'two points at one place',
    [
      [52, 13],
      [52, 13],
    ],
    [
      [180, 110],
      [180, 110],
    ],
  ],
  [
    'the ends of the world',
    [
      [0, -170],
      [0, 170],
    ],
    [
      [-304, 110],
      [664, 110],
    ],
  ],
])('%s in a frame of 360 by 220', (_, points, places) => {
  // A margin of 64 leaves 296 of the 360 pixels. At zoom 9 one degree is 364 pixels wide, at zoom
  // 8 it is 182, so zoom 8 is taken and the points lie 91 to each side of 180. The ends of the
  // world don't fit at any level: at zoom 2 they are 967 pixels apart and fall outside the frame.
  const drawn = placeInFrame(
    points.map(([lat = 0, lng = 0]) => ({ lat, lng })),
    360,
    220,
  );
  expect(drawn.map(({ x, y }) => [Math.round(x), Math.round(y)])).toEqual(places);
});

// Jobs and people are added up, so 2 and 1 make 3 places; exactly one takes the singular, and none
// drops the second line.
test.each([
  [2, 1, 'No map while you are offline.\n3 places to go, listed below.'],
  [1, 0, 'No map while you are offline.\n1 place to go, listed below.'],
  [0, 0, 'No map while you are offline.'],
])('offline, %i jobs and %i people leave a note', (jobs, people, note) => {
  onlineManager.setOnline(false);
  const pins = (count: number) => Array.from({ length: count }, (_, i) => pin(String(i)));
  const { container } = render(<PinMap palette={palette} pins={pins(jobs)} people={pins(people)} />);
  expect(container.textContent).toContain(note);
});

// Sites are no places to visit, so they don't keep the label away.
test('a map with nothing but sites says that there are no jobs', () => {
  render(<PinMap palette={palette} pins={[]} sites={[{ ...pin('s'), kind: 'warehouse' }]} />);
  expect(screen.getByText('No jobs')).toBeTruthy();
});

/**
 * Shared by both halves of the next test and not reset between them, so the calls add up.
 */
const animateToRegion = vi.fn();
const map: NativeMap = {
  MapView: ({ ref, children }: { ref?: unknown; children?: ReactNode }) => {
    // The component moves the map through this handle; with an empty ref its optional call would
    // do nothing and the test could not see a move.
    if (ref && typeof ref === 'object' && 'current' in ref) ref.current = { animateToRegion };
    return <div data-testid="map">{children}</div>;
  },
  Marker: ({ title, tracksViewChanges, onCalloutPress }) => (
    <button type="button" data-tracked={tracksViewChanges} onClick={onCalloutPress}>
      {title}
    </button>
  ),
};

test('the native map moves once, to the first points, and only for a member who has not touched it', () => {
  const draw = (count: number) => (
    <NativePinMap
      map={map}
      palette={palette}
      pins={Array.from({ length: count }, (_, i) => ({ ...pin(String(i), 50 + i, 10), kind: 'job' }))}
    />
  );
  // Starting without pins leaves the first fit open. The first pin uses it up, so the step to
  // three pins adds no call.
  const first = render(draw(0));
  first.rerender(draw(1));
  first.rerender(draw(3));
  expect(animateToRegion.mock.calls).toEqual([[regionOf([{ lat: 50, lng: 10 }]), 300]]);
  first.unmount();

  const touched = render(draw(0));
  const finger = { identifier: 0, force: 1, target: touched.getByTestId('map') };
  // The touch bubbles from the map to the view around it, which is where the component listens.
  fireEvent.touchStart(touched.getByTestId('map'), { touches: [finger], changedTouches: [finger] });
  touched.rerender(draw(2));
  // Still the one call from the first half: the touched map made none.
  expect(animateToRegion).toHaveBeenCalledTimes(1);
});

test('markers are redrawn for a moment after they moved, and only jobs can be opened', () => {
  vi.useFakeTimers();
  const onPressPin = vi.fn();
  const draw = (label: string, lat: number) => (
    <NativePinMap
      map={map}
      palette={palette}
      pins={[
        { ...pin('a', lat), label, kind: 'job' },
        { ...pin('b'), kind: 'person' },
      ]}
      onPressPin={onPressPin}
    />
  );
  const tracked = () => screen.getAllByRole('button').map((marker) => marker.dataset.tracked);
  const { rerender } = render(draw('Boiler', 1));
  expect(tracked()).toEqual(['true', 'true']);
  // Exactly the time for which markers are tracked. After it a new label leaves tracking off,
  // while a new latitude turns it on within the same render.
  act(() => vi.advanceTimersByTime(800));
  rerender(draw('Valve', 1));
  expect(tracked()).toEqual(['false', 'false']);
  rerender(draw('Valve', 2));
  expect(tracked()).toEqual(['true', 'true']);
  for (const marker of screen.getAllByRole('button')) fireEvent.click(marker);
  // Both markers were clicked, but the one of a person has no callout handler.
  expect(onPressPin.mock.calls.map(([opened]) => opened.id)).toEqual(['a']);
});
