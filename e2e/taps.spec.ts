import { expect } from '@playwright/test';
import { insertRow } from '@/sandbox/rows';
import { createBusiness } from '@/sandbox/testing';
import { button, openAs, sandbox, test } from './support';

test('a double tap on “Start travel” does not leave the job that has just begun', async ({ page }) => {
  const {
    id: business_id,
    members: [tom],
    jobs: [before, next],
  } = await createBusiness(sandbox, {
    members: [{}],
    jobs: [{ title: 'Boiler service' }, { title: 'Leaking valve' }],
  });
  const entry = { business_id, team_member_id: tom.id, entry_type: 'work' as const };
  await insertRow(sandbox.db, 'time_entries', { ...entry, job_id: before.id });

  await openAs(page, tom, `/job/${next.id}`);
  const travel = button(page, 'Start travel');
  // Waits until the page has come to rest.
  await travel.hover();
  const place = await travel.boundingBox();
  if (!place) throw new Error('The button is nowhere on the page.');
  const tap = () => page.mouse.click(place.x + place.width / 2, place.y + place.height / 2);
  const leave = button(page, 'Leave job');
  await tap();
  await expect(leave).toBeVisible();
  await tap();
  await button(page, 'End travel').click();
  await expect(leave).toBeVisible();
  await expect(button(page, 'Start break')).toBeVisible();
});
