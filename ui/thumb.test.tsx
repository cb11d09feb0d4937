import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { Text } from 'react-native';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PageGround, RowGround } from './thumb';
import { Touch } from './touch';

const onPress = vi.fn();
/** How far down each control lies, by its name. */
let places: Record<string, number> = {};

beforeEach(() => {
  vi.useFakeTimers();
  vi.advanceTimersByTime(10_000);
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(function (this: Element) {
    return new DOMRect(0, places[this.textContent ?? ''] ?? 0, 360, 48);
  });
});
afterEach(() => {
  cleanup();
  onPress.mockClear();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

const Control = ({ name }: { name: string }) => (
  <Touch aria-label={name} onPress={() => onPress(name)}>
    <Text>{name}</Text>
  </Touch>
);
const draw = (controls: ReactNode) => render(controls);

/** A tap in the middle of the control, or a press of a key that means it. */
function press(name: string, by: 'finger' | 'key' = 'finger') {
  const clientY = (places[name] ?? 0) + 24;
  const place = by === 'finger' ? { detail: 1, clientX: 180, clientY } : { detail: 0 };
  fireEvent.click(screen.getByRole('button', { name }), place);
}
const wait = (milliseconds: number) => act(() => vi.advanceTimersByTime(milliseconds));
const pressed = () => onPress.mock.calls.flat();

test('the second tap of two goes to nothing that has come under the thumb, and to all that stayed', () => {
  places = { 'Start travel': 100, 'End working day': 200, 'Leave job': 100 };
  const page = draw([<Control key="1" name="Start travel" />, <Control key="2" name="End working day" />]);
  press('Start travel');
  page.rerender([<Control key="3" name="Leave job" />, <Control key="2" name="End working day" />]);
  wait(10);
  press('Leave job');
  expect(pressed()).toEqual(['Start travel']);
  press('Leave job', 'key');
  press('End working day');
  expect(pressed()).toEqual(['Start travel', 'Leave job', 'End working day']);
  wait(400);
  press('Leave job');
  expect(pressed()).toHaveLength(4);
});

test.each([0, 3000])('a button that means something else %i ms after the tap is another button', (later) => {
  places = { Scheduled: 100, 'On site': 100 };
  const page = draw(<Control name="Scheduled" />);
  press('Scheduled');
  press('Scheduled');
  wait(later);
  page.rerender(<Control name="On site" />);
  wait(10);
  press('On site');
  expect(pressed()).toEqual(['Scheduled', 'Scheduled']);
  wait(400);
  press('On site');
  expect(pressed()).toHaveLength(3);
});

test('rows that others push away, and those that push, let a tap go by; one that is scrolled to takes it', () => {
  const held = new Map();
  const rows = (...names: string[]) =>
    names.map((name, index) => (
      <RowGround key={name} id={name} index={index} places={held}>
        <Control name={name} />
      </RowGround>
    ));
  const list = draw(rows('Boiler', 'Valve'));
  press('Boiler');
  expect(pressed()).toEqual(['Boiler']);
  wait(2_000);
  list.rerender(rows('Boiler', 'Pump', 'Valve'));
  press('Pump');
  press('Valve');
  press('Boiler');
  expect(pressed()).toEqual(['Boiler', 'Boiler']);
  wait(400);
  press('Valve');
  expect(pressed()).toEqual(['Boiler', 'Boiler', 'Valve']);
  wait(2_000);
  list.rerender(rows('Boiler', 'Pump', 'Valve', 'Flue'));
  press('Flue');
  expect(pressed()).toContain('Flue');
});

test('what a page pushes down as it grows lets a tap go by, and what stays above does not', () => {
  let grow: () => void = () => undefined;
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(report: (entries: unknown[]) => void) {
        grow = () => report([...this.observed].map((target) => ({ target, contentRect: {} })));
      }
      observed = new Set<Element>();
      observe = (node: Element) => this.observed.add(node);
      unobserve = (node: Element) => this.observed.delete(node);
    },
  );
  places = { Call: 50, Delete: 100 };
  draw(
    <PageGround>
      <Control name="Call" />
      <Control name="Delete" />
    </PageGround>,
  );
  grow();
  wait(2_000);
  places = { Call: 50, Delete: 160 };
  grow();
  wait(20);
  press('Delete');
  press('Call');
  expect(pressed()).toEqual(['Call']);
});
