import type { AlertButton } from 'react-native';
import { afterEach, expect, test, vi } from 'vitest';
// With its ending, since tests take the browser's half otherwise.
import { ask } from './dialogs.js';

const alert = vi.hoisted(() => vi.fn<(title: string, message?: string, buttons?: AlertButton[]) => void>());
vi.mock('react-native', () => ({ Alert: { alert } }));

afterEach(() => void vi.useRealTimers());

const press = (label: string) => {
  const buttons = alert.mock.lastCall?.[2];
  buttons?.find(({ text }) => text === label)?.onPress?.();
};

test('the second tap on the button that asks is no answer: the question comes back', async () => {
  vi.useFakeTimers();
  const answer = ask('Delete it?', undefined, [
    { value: 'keep', label: 'Keep it', kind: 'cancel' },
    { value: 'go', label: 'Delete', kind: 'destructive' },
  ]);
  vi.advanceTimersByTime(250);
  press('Delete');
  expect(alert).toHaveBeenCalledTimes(2);
  vi.advanceTimersByTime(1000);
  press('Keep it');
  expect(await answer).toBe('keep');
  expect(alert).toHaveBeenCalledTimes(2);
});
