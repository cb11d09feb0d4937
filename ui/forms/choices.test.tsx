import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { lightPalette as palette } from '../theme/theme';
import { COUNTRY_OPTIONS } from './country-options';
import { matchingOptions } from './option-sheet';
import { Segmented } from './segmented';
import { MultiSelect, Select } from './select';

vi.mock('@/data/session', () => ({ useSession: () => ({ language: 'en' }) }));
afterEach(cleanup);

const options = (count: number) =>
  Array.from({ length: count }, (_, i) => ({ value: `v${i}`, label: `Option ${i}` }));
const press = (name: string | RegExp) => fireEvent.click(screen.getByRole('button', { name }));

test.each([
  ['gb', ['GB']],
  ['uk', ['UA']],
  [' de ', ['BD', 'CV', 'DK', 'DE', 'SE']],
  ['cote', []],
  ['CÔTE', ['CI']],
])('the search "%s" finds the countries %s', (search, codes) => {
  expect(matchingOptions(COUNTRY_OPTIONS, search).map(({ value }) => value)).toEqual(codes);
});

test('a blank search lists everything', () => {
  expect(matchingOptions(COUNTRY_OPTIONS, '  ')).toHaveLength(199);
});

test('one value is chosen, the sheet closes, and the old value is no change', () => {
  const onChange = vi.fn();
  render(<Select label="Trade" value="v1" options={options(9)} palette={palette} onChange={onChange} />);
  press('Trade: Option 1. Change');
  fireEvent.change(screen.getByRole('textbox', { name: 'Search' }), { target: { value: '1' } });
  press('Option 1');
  expect(onChange).not.toHaveBeenCalled();
  press('Trade: Option 1. Change');
  press('Option 3');
  expect(onChange.mock.calls).toEqual([['v3']]);
});

test.each([
  [8, undefined, false],
  [9, undefined, true],
  [2, true, true],
  [9, false, false],
])('%i options with searchable %s: search box %s', (count, searchable, shown) => {
  render(
    <Select
      label="Trade"
      value={null}
      options={options(count)}
      searchable={searchable}
      palette={palette}
      onChange={vi.fn()}
    />,
  );
  press('Choose Trade');
  expect(screen.queryAllByRole('textbox')).toHaveLength(shown ? 1 : 0);
});

test('nothing to choose from leaves the field disabled', () => {
  render(<Select label="Trade" value="gone" options={[]} palette={palette} onChange={vi.fn()} />);
  const field = screen.getByRole('button', { name: 'Choose Trade' });
  expect(field.getAttribute('aria-disabled')).toBe('true');
  expect(field.textContent).toContain('Nothing to choose from');
});

function SkillsForm({ report }: { report: (values: string[]) => void }) {
  const [values, setValues] = useState(['gone', 'v1']);
  const change = (next: string[]) => {
    report(next);
    setValues(next);
  };
  return (
    <MultiSelect label="Skills" values={values} options={options(4)} palette={palette} onChange={change} />
  );
}

test('several values build on one another while the sheet stays open', () => {
  const report = vi.fn();
  render(<SkillsForm report={report} />);
  press('Skills: Option 1. Change');
  press('Option 3');
  press('Option 1');
  press('Option 0');
  expect(report.mock.calls.flat()).toEqual([
    ['gone', 'v1', 'v3'],
    ['gone', 'v3'],
    ['gone', 'v3', 'v0'],
  ]);
  expect(screen.getByRole('button', { name: /^Skills/, hidden: true }).textContent).toContain('2 chosen');
});

test('a segment reports every tap and tells which one is chosen', () => {
  const onChange = vi.fn();
  const units = [
    { value: '', label: 'None' },
    { value: 'day', label: 'Day' },
  ];
  render(<Segmented palette={palette} value="day" options={units} onChange={onChange} />);
  press('Day');
  press('None');
  expect(onChange.mock.calls).toEqual([['day'], ['']]);
  expect(screen.getByRole('button', { name: 'Day' }).getAttribute('aria-pressed')).toBe('true');
});
