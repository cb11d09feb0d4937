import type { Page } from '@playwright/test';
import { BACKEND_KEY } from '@/data/config';
import { choose, photoOf } from '@/e2e/photos';
import { button, leaveUnsent, openAs, remembered, sandbox } from '@/e2e/support';
import { DASHBOARD_WIDGET_TYPES } from '@/rules/schemas/dashboard-layout';
import { insertRow } from '@/sandbox/rows';
import { PASSWORD } from '@/sandbox/sample';
import { createBusiness, signIn } from '@/sandbox/testing';
import {
  lateFrames,
  longestFrame,
  median,
  timesToLetter,
  timeToDraw,
  timeToOpen,
  timeToStart,
} from './stopwatch';

/** A page at phone size, and what changes the phone that it is on. */
export interface Phone {
  page: Page;
  /** Makes the processor so many times slower. */
  slowDown(): Promise<void>;
  loseService(): Promise<void>;
}

export interface Measure {
  name: string;
  unit: 'ms' | 'times' | '%';
  /** What to reach at full speed, and with the slowed processor. */
  targets: [number, number];
  run(phone: Phone): Promise<number>;
}

const FIRST = 'Annual boiler service';
const WRITES = 200;

async function openBusiness({ page }: Phone) {
  const business = await createBusiness(sandbox, {
    jobs: Array.from({ length: 60 }, (_, at) => ({
      title: at === 0 ? FIRST : `Radiator valve ${at}`,
      scheduled_start: new Date(new Date().setHours(12, at, 0, 0)).toISOString(),
    })),
  });
  await openAs(page, business.members[0], '/jobs');
  await button(page, new RegExp(`^${FIRST}`)).waitFor();
  await remembered(page, FIRST);
  return business;
}

type Business = Awaited<ReturnType<typeof openBusiness>>;

/** A browser keeps what it made of a script only after it has seen it a few times; a phone has it from the start. */
async function startOften(phone: Phone): Promise<number> {
  const times: number[] = [];
  const address = phone.page.url();
  for (let start = 0; start < 4; start++) await timeToStart(phone.page, address, FIRST);
  await phone.slowDown();
  for (let start = 0; start < 5; start++) times.push(await timeToStart(phone.page, address, FIRST));
  return median(times);
}

const noteOf = ({ id: businessId, members, jobs }: Business, body: string) => ({
  jobId: jobs[0]?.id ?? '',
  businessId,
  authorId: members[0].userId,
  authorName: members[0].name,
  body,
});

async function leaveNotes({ page }: Phone, business: Business): Promise<void> {
  const writes = Array.from({ length: WRITES }, (_, at) => {
    const payload = noteOf(business, `Note ${at}`);
    return { kind: 'job-note', status: 'queued', jobId: payload.jobId, payload } as const;
  });
  await leaveUnsent(page, business.id, business.members[0], writes);
}

/** Milliseconds between the first and the last note that the service has stored. */
async function storedWithin(jobId: string): Promise<number> {
  for (;;) {
    const [notes] = await sandbox.db.query<{ count: number; took: number }>(
      `select count(*)::int as count, extract(epoch from max(created_at) - min(created_at))::float * 1000 as took
       from job_notes where job_id = $1`,
      [jobId],
    );
    if (notes?.count === WRITES) return notes.took;
    await new Promise((resolve) => setTimeout(resolve, 200));
  }
}

/** The same notes, one after the other, sent from the same page by nothing but requests. */
async function bareTime({ page }: Phone, business: Business): Promise<number> {
  const { data } = await (await signIn(sandbox, business.members[0])).auth.getSession();
  const jobId = business.jobs[1]?.id ?? '';
  const { businessId, authorId, authorName } = noteOf(business, '');
  const note = { job_id: jobId, business_id: businessId, author_id: authorId, author_name: authorName };
  const headers = {
    apikey: BACKEND_KEY,
    authorization: `Bearer ${data.session?.access_token}`,
    'content-type': 'application/json',
  };
  await page.evaluate(
    async ({ address, request, row, writes }) => {
      for (let at = 0; at < writes; at++) {
        const body = JSON.stringify({ ...row, body: `Note ${at}` });
        await fetch(address, { ...request, body });
      }
    },
    {
      address: `${sandbox.url}/rest/v1/job_notes`,
      request: { method: 'POST', headers },
      row: note,
      writes: WRITES,
    },
  );
  return storedWithin(jobId);
}

const QUESTIONS = Array.from({ length: 40 }, (_, at) => ({
  id: `${at}`,
  type: at % 2 === 0 ? 'yesno' : 'input',
  label: `Question ${at}`,
}));

/** A long form and as many photos as a page shows: it opens as fast as an empty one. */
async function fillJob({ page }: Phone, { id: businessId, jobs }: Business): Promise<void> {
  const jobId = jobs[0]?.id ?? '';
  const form = { business_id: businessId, job_id: jobId, name: 'Gas safety', fields: QUESTIONS };
  await insertRow(sandbox.db, 'job_safety_forms', form);
  await button(page, new RegExp(`^${FIRST}`)).click();
  await choose(page, 'Take photo', photoOf('#0f766e', 400));
  await button(page, 'Open the before photo').waitFor();
  await sandbox.db.query(
    `insert into job_photos (job_id, storage_path, photo_stage)
     select job_id, storage_path, photo_stage from job_photos, generate_series(2, 60) where job_id = $1`,
    [jobId],
  );
  await page.goBack();
}

const ROWS = Array.from({ length: 5000 }, (_, at) => `<p style="height:60px">Job ${at}<br>Today</p>`);

const openManyJobs = async ({ page }: Phone) => {
  await openAs(page, { email: 'rafferty@millbrook.example', password: PASSWORD }, '/jobs');
  await button(page, /#\d+ · Flat/)
    .first()
    .waitFor();
};

export const MEASURES: Measure[] = [
  {
    name: 'From the start to the list of jobs',
    unit: 'ms',
    targets: [600, 1500],
    async run(phone) {
      await openBusiness(phone);
      return startOften(phone);
    },
  },
  {
    name: 'The same without a signal, 200 writes waiting',
    unit: 'ms',
    targets: [600, 1500],
    async run(phone) {
      const business = await openBusiness(phone);
      await phone.loseService();
      await leaveNotes(phone, business);
      return startOften(phone);
    },
  },
  {
    name: 'From the tap to a job that the phone knows',
    unit: 'ms',
    targets: [50, 200],
    async run(phone) {
      const { page } = phone;
      await fillJob(phone, await openBusiness(phone));
      await phone.slowDown();
      const times: number[] = [];
      for (let visit = 0; visit < 6; visit++) {
        const open = () => button(page, new RegExp(`^${FIRST}`)).click();
        times.push(await timeToOpen(page, open, '14 Mill Lane'));
        await page.getByText('No notes yet.').waitFor();
        await page.goBack();
        await page.getByText('14 Mill Lane').waitFor({ state: 'detached' });
        await page.waitForTimeout(500);
      }
      return median(times.slice(1));
    },
  },
  {
    name: 'The longest frame while a photo of 12 megapixels is added',
    unit: 'ms',
    targets: [100, 200],
    async run(phone) {
      const { page } = phone;
      await openBusiness(phone);
      await button(page, new RegExp(`^${FIRST}`)).click();
      await page.getByText('No photos yet.').waitFor();
      await phone.slowDown();
      const longest = longestFrame(page);
      await choose(page, 'Take photo', photoOf('#0f766e', 4000, 3000));
      await button(page, 'Open the before photo').waitFor();
      return longest;
    },
  },
  {
    name: 'From the service’s answer to a dashboard of all 36 widgets',
    unit: 'ms',
    targets: [100, 300],
    async run(phone) {
      const { members } = await createBusiness(sandbox);
      const [anna] = members;
      const widgets = DASHBOARD_WIDGET_TYPES.map((type) => ({ id: type, type }));
      await sandbox.db.query('insert into service.dashboards values ($1, $2)', [
        anna.id,
        JSON.stringify({ widgets }),
      ]);
      const { page } = phone;
      await openAs(page, anna, '/jobs');
      const jobs = page.url();
      await phone.slowDown();
      const times: number[] = [];
      for (let start = 0; start < 5; start++) {
        await page.goto(jobs);
        await button(page, new RegExp(`^${FIRST}`)).waitFor();
        await page.waitForTimeout(1000);
        const open = () => page.getByRole('tab', { name: 'Dashboard' }).click();
        times.push(await timeToDraw(page, open, '/api/mobile/dashboard', 'Revenue collected'));
      }
      return median(times);
    },
  },
  {
    name: 'Late frames while 5,000 jobs scroll by, beyond those of a bare list',
    unit: '%',
    targets: [1, 5],
    async run(phone) {
      const { page } = phone;
      await openManyJobs(phone);
      await phone.slowDown();
      const late = await lateFrames(page);
      await page.setContent(ROWS.join(''));
      return Math.max(0, late - (await lateFrames(page)));
    },
  },
  {
    name: '200 waiting writes, against the time that the service needs',
    unit: 'times',
    targets: [1.2, 2],
    async run(phone) {
      const business = await openBusiness(phone);
      // A slow phone is slow with bare requests, too.
      await phone.slowDown();
      const bare = await bareTime(phone, business);
      await leaveNotes(phone, business);
      await phone.page.reload({ waitUntil: 'commit' });
      return (await storedWithin(business.jobs[0]?.id ?? '')) / bare;
    },
  },
  {
    name: 'From the key to its letter, in the search of 5,000 jobs',
    unit: 'ms',
    targets: [20, 50],
    async run(phone) {
      await openManyJobs(phone);
      await phone.slowDown();
      await phone.page.getByPlaceholder('Job title or number').click();
      return median(await timesToLetter(phone.page, 'smoke alarm'));
    },
  },
];
