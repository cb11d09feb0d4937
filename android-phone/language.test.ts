import { expect, test } from 'vitest';
import greek from '@/i18n/catalogues/el/nav.json';
import english from '@/i18n/catalogues/en/nav.json';
import { createBusiness } from '@/sandbox/testing';
import { openApp, phoneOf, sandbox } from './testing';

test('the app speaks its business’s language from the first screen on, also without a signal', async () => {
  const { members } = await createBusiness(sandbox, { business: { language: 'el' } });
  const device = await phoneOf(members[0]);
  const first = openApp(device);
  await first.find(greek.jobs);
  await first.settled();
  first.setOnline(false);
  await first.putAway();
  first.end();

  const second = openApp(device);
  second.setOnline(false);
  await second.find(greek.jobs);
  expect(second.isThere(english.jobs)).toBe(false);
});
