import { expect, type Page } from '@playwright/test';
import { insertRow } from '@/sandbox/rows';
import { createBusiness } from '@/sandbox/testing';
import { chooseStage, writeNote } from './on-site';
import {
  button,
  findSignal,
  loseSignal,
  openAs,
  openTab,
  remembered,
  sandbox,
  signIn,
  test,
} from './support';

/** An office and a technician, who services a boiler today. */
const openBusiness = () => createBusiness(sandbox, { members: [{ role: 'owner' }, {}] });

/** Presses the button that names the job's next stage. */
async function moveOnTo(page: Page, stage: string) {
  await button(page, `Next stage: ${stage}`).click();
  await button(page, 'Confirm').click();
}

const timeOf = (member: { id: string }) =>
  sandbox.db.query(
    `select *, round(extract(epoch from clock_out - clock_in) / 3600, 1)::float as hours
     from time_entries where team_member_id = $1 order by clock_in, clock_out`,
    [member.id],
  );

test('a technician does a job, and the office sees each step as it happens', async ({ page, browser }) => {
  const {
    members: [owner, tom],
    jobs: [job],
  } = await openBusiness();
  const here = { latitude: 51.4816, longitude: -0.1263 };
  await page.context().grantPermissions(['geolocation']);
  await page.context().setGeolocation(here);
  const handedOver: string[] = [];
  await page.exposeFunction('handOver', (link: string) => handedOver.push(link));
  await page.addInitScript('HTMLAnchorElement.prototype.click = function () { handOver(this.href); }');

  await signIn(page, tom);
  await openTab(page, 'Jobs');
  await button(page, /^Annual boiler service.*Scheduled.*\d\d:\d\d$/).click();
  await button(page, 'Call').click();
  await button(page, 'Navigate').click();
  await expect.poll(() => handedOver).toEqual(['tel:+44 1632 960147', expect.stringContaining('51.4816')]);

  const office = await browser.newPage();
  await openAs(office, owner, '/jobs');
  const row = button(office, /^Annual boiler service/);
  await expect(row).toContainText('Scheduled');

  await button(page, 'Clock in').click();
  await expect(button(page, /^On the clock on #1001 Annual boiler service/)).toBeVisible();
  await moveOnTo(page, 'Travelling');
  await expect(row).toContainText('Travelling');
  await row.click();
  await moveOnTo(page, 'On site');
  await expect(button(office, 'Stage: On site. Tap to change.')).toBeVisible();
  await writeNote(page, 'Heat exchanger cleaned.');
  await expect(office.getByText('Heat exchanger cleaned.')).toBeVisible();
  await moveOnTo(page, 'Completed');
  await expect(button(office, 'Stage: Completed. Tap to change.')).toBeVisible();

  await button(page, 'End working day').click();
  await expect(button(page, 'Clock in')).toBeVisible();
  await expect
    .poll(() => timeOf(tom))
    .toMatchObject([
      {
        job_id: job.id,
        clock_in_latitude: here.latitude,
        clock_out: expect.any(String),
        clock_out_longitude: here.longitude,
      },
    ]);
});

test('without a signal the day goes on, and reaches the office in order afterwards', async ({ page }) => {
  const {
    id: business_id,
    members: [owner, tom],
    jobs: [job],
  } = await openBusiness();
  await insertRow(sandbox.db, 'job_notes', {
    business_id,
    job_id: job.id,
    author_id: owner.userId,
    author_name: owner.name,
    body: 'The key safe opens with 4711.',
  });
  await page.clock.install();
  await openAs(page, tom, '/jobs');
  await expect(button(page, /^Annual boiler service/)).toBeVisible();
  await remembered(page, '4711');

  await loseSignal(page);
  await button(page, /^Annual boiler service/).click();
  await expect(page.getByText('14 Mill Lane')).toBeVisible();
  await expect(page.getByText('4711')).toBeVisible();
  await button(page, 'Clock in').click();
  await moveOnTo(page, 'Travelling');
  await moveOnTo(page, 'On site');
  await expect(page.getByText('Moved to: On site')).toBeVisible();
  await expect(page.getByText('3 changes waiting for a signal')).toBeVisible();

  await page.reload();
  await expect(page.getByText('3 changes waiting for a signal')).toBeVisible();
  await expect(button(page, /^On the clock on #1001 Annual boiler service/)).toBeVisible();
  await writeNote(page, 'The pump is loud.');
  await expect(page.getByText('1 waiting', { exact: true })).toBeVisible();
  await chooseStage(page, 'Completed');
  await page.clock.fastForward('01:30:00');
  await button(page, 'End working day').click();
  await expect(button(page, 'Clock in')).toBeVisible();
  await expect(page.getByText('6 changes waiting for a signal')).toBeVisible();

  await findSignal(page);
  await page.clock.fastForward('00:15');
  await expect(page.getByText('waiting for a signal')).toBeHidden();
  await expect(button(page, 'Stage: Completed. Tap to change.')).toBeVisible();
  await expect(page.getByText('The pump is loud.')).toBeVisible();
  expect(await timeOf(tom)).toMatchObject([{ job_id: job.id, hours: 1.5 }]);
});

test('“End working day” right after “Clock in” leaves the technician off the clock', async ({ page }) => {
  const {
    members: [, tom],
    jobs: [job],
  } = await openBusiness();
  await openAs(page, tom, `/job/${job.id}`);
  await expect(button(page, 'Clock in')).toBeVisible();
  await sandbox.faults.add({
    path: '/rest/v1/time_entries',
    method: 'POST',
    userId: tom.userId,
    delay: 1000,
  });
  await button(page, 'Clock in').click();
  await button(page, 'End working day').click();
  await expect(button(page, 'Clock in')).toBeVisible();

  await expect.poll(() => timeOf(tom)).toMatchObject([{ job_id: job.id, clock_out: expect.any(String) }]);
  await expect(button(page, 'Clock in')).toBeEnabled();
});

test('a half-written note outlives the page; who has left the job ends the day on the dashboard', async ({
  page,
}) => {
  const {
    members: [, tom],
    jobs: [job],
  } = await openBusiness();
  await openAs(page, tom, `/job/${job.id}`);
  await button(page, 'Clock in').click();
  await button(page, 'Leave job').click();
  await expect.poll(() => timeOf(tom)).toMatchObject([{ job_id: job.id }, { job_id: null }]);
  const note = page.getByRole('textbox', { name: 'Add a note' });
  await note.fill('The tap in the');
  await remembered(page, 'The tap in the');
  await page.goto('/dashboard');
  await button(page, 'End working day').click();
  await expect(button(page, 'Start working day')).toBeVisible();
  await expect.poll(async () => (await timeOf(tom)).every(({ clock_out }) => clock_out)).toBe(true);

  await page.goto(`/job/${job.id}`);
  await expect(note).toHaveValue('The tap in the');
  await note.fill('The tap in the cellar drips.');
  await button(page, 'Add note').click();
  await expect(note).toBeEmpty();
  await expect(page.getByText('The tap in the cellar drips.')).toBeVisible();
  await page.reload();
  await expect(page.getByText('The tap in the cellar drips.')).toBeVisible();
  await expect(note).toBeEmpty();
});
