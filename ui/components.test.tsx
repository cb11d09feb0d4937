import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { Button } from './button';
import { confirmDestructive } from './confirm';
import { Field } from './forms/field';
import { FormScreen } from './forms/form-screen';
import { HeaderRefresh, RefreshControl } from './lists/refresh-control';
import { initials, MemberAvatar } from './member-avatar';
import { Meter } from './meter';
import { Loading } from './notice';
import { ListRow } from './rows';
import { Screen } from './screen';
import { lightPalette as palette } from './theme/theme';

afterEach(cleanup);

test('a busy button keeps its name, says so and takes no press', () => {
  const onPress = vi.fn();
  render(<Button palette={palette} label="Save" busy onPress={onPress} />);
  const button = screen.getByRole('button', { name: 'Save' });
  fireEvent.click(button);
  expect(onPress).not.toHaveBeenCalled();
  expect([button.getAttribute('aria-busy'), button.getAttribute('aria-disabled')]).toEqual(['true', 'true']);
  expect(screen.getByRole('progressbar')).toBeTruthy();
});

test('a field shows its error in place of its hint', () => {
  const field = { palette, label: 'E-mail', hint: 'Where we write to' };
  const { rerender } = render(<Field {...field} />);
  expect(screen.getByText(field.hint)).toBeTruthy();
  rerender(<Field {...field} error="Check the address" />);
  expect(screen.queryByText(field.hint)).toBeNull();
  expect(screen.getByRole('alert').textContent).toBe('Check the address');
});

test('a field with an error says so', () => {
  render(<Field palette={palette} label="E-mail" error="Check the address" />);
  const field = screen.getByRole('textbox', { name: 'E-mail' });
  expect(field.getAttribute('aria-invalid')).toBe('true');
  expect(document.getElementById(field.getAttribute('aria-describedby') ?? '')?.textContent).toBe(
    'Check the address',
  );
});

test('the return key leads from field to field by their places, whichever came first', async () => {
  const top: Record<string, number> = { Name: 0, Phone: 50, 'E-mail': 100, Notes: 150 };
  const measure = vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(function (
    this: Element,
  ) {
    return new DOMRect(0, top[this.getAttribute('aria-label') ?? ''] ?? 0, 300, 48);
  });
  const field = (label: string) => <Field key={label} palette={palette} label={label} />;
  const input = (name: string) => screen.getByRole('textbox', { name });
  const form = render(<FormScreen palette={palette}>{['Name', 'E-mail'].map(field)}</FormScreen>);
  form.rerender(<FormScreen palette={palette}>{['Name', 'Phone', 'E-mail'].map(field)}</FormScreen>);
  await vi.waitFor(() => expect(input('E-mail').getAttribute('enterkeyhint')).toBe('done'));

  input('Name').focus();
  for (const next of ['Phone', 'E-mail']) {
    if (document.activeElement) fireEvent.keyDown(document.activeElement, { key: 'Enter' });
    await vi.waitFor(() => expect(document.activeElement).toBe(input(next)));
  }
  measure.mockRestore();
});

test('only a long wait is shown', () => {
  vi.useFakeTimers();
  render(<Loading palette={palette} />);
  expect(screen.queryByRole('progressbar')).toBeNull();
  act(() => vi.advanceTimersByTime(300));
  expect(screen.getByRole('progressbar', { name: 'Loading...' })).toBeTruthy();
  vi.useRealTimers();
});

test('a field keeps the focus when the page scrolls to it', () => {
  const { container } = render(
    <Screen palette={palette} scroll>
      <Field palette={palette} label="Name" />
    </Screen>,
  );
  const field = screen.getByRole('textbox', { name: 'Name' });
  field.focus();
  for (const part of container.querySelectorAll('div')) fireEvent.scroll(part);
  expect(document.activeElement).toBe(field);
});

test.each([
  [99.5, '100'],
  [-3, '0'],
  [140, '100'],
])('a meter at %d says %s', (percent, spoken) => {
  render(<Meter palette={palette} percent={percent} name="Checklist" />);
  expect(screen.getByRole('progressbar', { name: 'Checklist' }).getAttribute('aria-valuenow')).toBe(spoken);
});

test('only a row that does something is a button', () => {
  render(<ListRow palette={palette} title="Boiler" />);
  expect(screen.queryByRole('button')).toBeNull();
  render(<ListRow palette={palette} title="Valve" onLongPress={vi.fn()} />);
  expect(screen.getByRole('button', { name: 'Valve' })).toBeTruthy();
});

test('a scrolling page can be refreshed in a browser', () => {
  const onRefresh = vi.fn();
  render(
    <>
      <HeaderRefresh palette={palette} />
      <Screen
        palette={palette}
        scroll
        refreshControl={<RefreshControl palette={palette} refreshing={false} onRefresh={onRefresh} />}
      >
        <Field palette={palette} label="Name" />
      </Screen>
    </>,
  );
  fireEvent.click(screen.getByRole('button', { name: 'Refresh' }));
  expect(onRefresh).toHaveBeenCalledOnce();
  expect(screen.getByRole('textbox', { name: 'Name' })).toBeTruthy();
});

// The test browser knows the element but not how to open it.
Object.assign(HTMLDialogElement.prototype, {
  showModal: vi.fn(),
  close(this: HTMLDialogElement) {
    this.dispatchEvent(new Event('close'));
  },
});

test("the browser's way back leaves a question unanswered", async () => {
  const onConfirm = vi.fn();
  confirmDestructive({ title: 'Delete it?', message: 'It is gone then.', onConfirm });
  expect(screen.getByRole('alertdialog', { hidden: true })).toBeTruthy();
  await act(async () => window.dispatchEvent(new PopStateEvent('popstate')));
  expect(screen.queryByRole('alertdialog', { hidden: true })).toBeNull();
  expect(onConfirm).not.toHaveBeenCalled();
});

test('a step that cannot be undone is asked about once', async () => {
  const onConfirm = vi.fn();
  const answer = async (label: string) => {
    confirmDestructive({ title: 'Delete it?', message: 'It is gone then.', onConfirm });
    await act(async () => fireEvent.click(screen.getByText(label)));
  };
  await answer('Keep it');
  expect(onConfirm).not.toHaveBeenCalled();
  await answer('Delete');
  expect(onConfirm).toHaveBeenCalledOnce();
});

test.each([
  ['  marie   anna von keller ', 'MK'],
  ['tom', 'T'],
  ['   ', ''],
])('the initials of "%s" are "%s"', (name, letters) => {
  expect(initials(name)).toBe(letters);
});

test('a photo takes the place of the initials', () => {
  const { container } = render(<MemberAvatar palette={palette} fullName="Tom Reed" avatarUrl="data:," />);
  expect(container.textContent).toBe('');
});
