import { cleanup, render, screen } from '@testing-library/react';
import { Text } from 'react-native';
import { afterEach, expect, test, vi } from 'vitest';
import { BottomIsClear } from './bottom-edge';
import { Fab } from './fab';
import { FormScreen } from './forms/form-screen';
import { List } from './lists/list';
import { Screen } from './screen';
import { lightPalette as palette } from './theme/theme';

vi.mock('@/platform/safe-area', () => ({ useEdgeInsets: () => ({ top: 0, right: 0, bottom: 34, left: 0 }) }));
afterEach(cleanup);

const last = <Text>last</Text>;

/** How far the nearest box that keeps a distance from the bottom keeps it. */
function distance(element: HTMLElement | null): string | undefined {
  if (!element) return undefined;
  return element.style.paddingBottom || element.style.bottom || distance(element.parentElement);
}

const pages = {
  'a page': () => <Screen palette={palette}>{last}</Screen>,
  'a page with an add button': () => (
    <Screen palette={palette} scroll fab>
      {last}
    </Screen>
  ),
  'a list': () => (
    <List palette={palette} data={['last']} keyExtractor={String} renderItem={() => last} fab />
  ),
  "a form's footer": () => (
    <FormScreen palette={palette} footer={last}>
      {null}
    </FormScreen>
  ),
  'a form without one': () => <FormScreen palette={palette}>{last}</FormScreen>,
  'the add button': () => <Fab palette={palette} label="last" onPress={vi.fn()} />,
};

test.each<[keyof typeof pages, string, string]>([
  ['a page', '58px', '24px'],
  ['a page with an add button', '122px', '88px'],
  ['a list', '122px', '88px'],
  ["a form's footer", '50px', '16px'],
  ['a form without one', '58px', '24px'],
  ['the add button', '50px', '16px'],
])("%s keeps clear of the system's buttons, but not twice", (name, alone, aboveTabBar) => {
  const end = () => distance(screen.queryByText('last') ?? screen.getByLabelText('last'));
  const page = pages[name]();
  const { rerender } = render(page);
  expect(end()).toBe(alone);
  rerender(<BottomIsClear value={true}>{page}</BottomIsClear>);
  expect(end()).toBe(aboveTabBar);
});
