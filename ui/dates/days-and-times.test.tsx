import { act, cleanup, fireEvent, render, screen, within } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { lightPalette as palette } from '../theme/theme';
import { type DateRange, DateRangePicker } from './date-range-picker';
import { DayField } from './day-field';
import { MonthGrid } from './month-grid';
import { lastHalfHour, TimeWheel, timeLabel } from './time-wheel';

vi.mock('@/data/session', () => ({ useSession: () => ({ language: 'en' }) }));

// Nothing is laid out here, and would count as hidden.
const height = vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(200);

beforeEach(() => {
  vi.useFakeTimers();
  vi.setSystemTime(new Date(2026, 1, 18, 14, 47));
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));

function RangeForm({ single, report }: { single: boolean; report: (range: DateRange) => void }) {
  const [range, setRange] = useState<DateRange | { start: null; end: null }>({ start: null, end: null });
  const change = (next: DateRange) => {
    report(next);
    setRange(next);
  };
  return <DateRangePicker palette={palette} {...range} single={single} onChange={change} />;
}

/** The first and last days that the picker reports for taps on days of February. */
function pickerTaps(days: number[], single: boolean) {
  const report = vi.fn();
  render(<RangeForm single={single} report={report} />);
  for (const day of days) press(`Feb ${day}`);
  return report.mock.calls.map(([{ start, end }]) => [Number(start.slice(8)), end && Number(end.slice(8))]);
}

test('taps build a range, and one before its first day or after its end begins anew', () => {
  const taps = pickerTaps([10, 5, 12, 20, 20], false);
  expect(taps).toEqual([
    [10, null],
    [5, null],
    [5, 12],
    [20, null],
    [20, 20],
  ]);
});

test('a single day is its own start and end', () => {
  expect(pickerTaps([10, 10], true)).toEqual([
    [10, 10],
    [10, 10],
  ]);
});

test('the arrows turn the months of the picker', () => {
  render(<DateRangePicker palette={palette} start="2026-01-31" end={null} onChange={vi.fn()} />);
  press('Next month');
  expect(screen.getAllByRole('button', { name: /^Feb/ })).toHaveLength(28);
  press('Previous month');
  press('Previous month');
  expect(screen.getAllByRole('button', { name: /^Dec .*2025/ })).toHaveLength(31);
});

test('a month shades its busy days, each number still readable', () => {
  const onSelectDay = vi.fn();
  const counts = { '2026-02-01': 1, '2026-02-02': 4 };
  render(<MonthGrid monthStart="2026-02-15" counts={counts} palette={palette} onSelectDay={onSelectDay} />);
  const days = screen.getAllByRole('button');
  expect(days.map((day) => day.getAttribute('aria-label')).slice(0, 3)).toEqual([
    '1, 1 job',
    '2, 4 jobs',
    '3, 0 jobs',
  ]);
  const shade = (day?: Element) => day?.querySelector<HTMLElement>('[style*="opacity"]')?.style.opacity;
  expect(days.slice(0, 3).map((day) => shade(day.firstElementChild ?? undefined))).toEqual([
    '0.4375',
    '1',
    undefined,
  ]);
  fireEvent.click(screen.getByRole('button', { name: '2, 4 jobs' }));
  expect(onSelectDay).toHaveBeenCalledWith('2026-02-02');
});

test.each([
  ['2026-02-18', 'Today · Feb 18'],
  ['2026-02-17', 'Yesterday · Feb 17'],
  ['2026-02-16', 'Feb 16'],
])('the day %s reads "%s", and picking it again still reports it', (value, text) => {
  const onChange = vi.fn();
  render(<DayField palette={palette} value={value} onChange={onChange} />);
  const field = screen.getByRole('button', { name: /^Which day/ });
  expect(field.textContent).toContain(text);
  fireEvent.click(field);
  press(`Feb ${Number(value.slice(8))}`);
  expect(onChange).toHaveBeenCalledWith(value);
});

test('a form that stays open overnight no longer calls its day today', () => {
  render(<DayField palette={palette} value="2026-02-18" onChange={vi.fn()} />);
  act(() => vi.advanceTimersByTime(10 * 60 * 60_000));
  expect(screen.getByRole('button').textContent).toContain('Yesterday');
});

test('times are told on a clock face of 24 hours', () => {
  expect([0, 545, 1439, 1500].map(timeLabel)).toEqual(['00:00', '09:05', '23:59', '25:00']);
  expect(lastHalfHour()).toBe(870);
});

test('a wheel reports the row it rests on, once', () => {
  const onChange = vi.fn();
  render(<TimeWheel label="Start" palette={palette} value={545} onChange={onChange} />);
  const hours = screen.getByLabelText('Start hour');
  for (const offset of [400, 440, 610]) {
    hours.scrollTop = offset;
    fireEvent.scroll(hours);
    act(() => vi.advanceTimersByTime(40));
  }
  expect(onChange).not.toHaveBeenCalled();
  act(() => vi.advanceTimersByTime(300));
  expect(onChange.mock.calls).toEqual([[15 * 60 + 5]]);

  // The browser turns it back to the top as its page closes.
  height.mockReturnValue(0);
  hours.scrollTop = 0;
  fireEvent.scroll(hours);
  act(() => vi.advanceTimersByTime(300));
  height.mockReturnValue(200);
  expect(onChange).toHaveBeenCalledTimes(1);
});

test('a wheel that settles late keeps what the other one was turned to', () => {
  const report = vi.fn();
  render(<TimeForm report={report} />);
  const hours = screen.getByLabelText('Start hour');
  hours.scrollTop = 400;
  fireEvent.scroll(hours);
  fireEvent.click(within(screen.getByLabelText('Start minute')).getByText('30'));
  act(() => vi.advanceTimersByTime(300));
  expect(report.mock.calls.flat()).toEqual([9 * 60 + 30, 10 * 60 + 30]);
});

function TimeForm({ report }: { report: (minutes: number | null) => void }) {
  const [time, setTime] = useState<number | null>(545);
  const change = (next: number | null) => {
    report(next);
    setTime(next);
  };
  return <TimeWheel label="Start" palette={palette} value={time} onChange={change} />;
}

test('a wheel that still settles does not take a time back that a colleague has corrected', () => {
  const onChange = vi.fn();
  const show = (value: number) => (
    <TimeWheel label="End" palette={palette} value={value} onChange={onChange} />
  );
  const { rerender } = render(show(16 * 60));
  const hours = screen.getByLabelText('End hour');
  fireEvent.click(within(hours).getByText('16'));
  fireEvent.scroll(hours);
  rerender(show(15 * 60));
  act(() => vi.advanceTimersByTime(300));
  expect(onChange).not.toHaveBeenCalled();
});

test('no time is a choice of its own', () => {
  const onChange = vi.fn();
  render(<TimeWheel label="Start" palette={palette} value={null} onChange={onChange} allowNone="Any time" />);
  const none = screen.getByRole('checkbox', { name: 'Any time' });
  expect(none.getAttribute('aria-checked')).toBe('true');
  fireEvent.click(none);
  fireEvent.click(screen.getAllByRole('button', { name: '07' })[0] as HTMLElement);
  expect(onChange.mock.calls).toEqual([[0], [420]]);
});
