// @vitest-environment node
import { expect, test, vi } from 'vitest';
import { startApp } from '@/data/test-app';
import { apiOf, signIn as connect, createBusiness } from '@/sandbox/testing';

const { sandbox, signIn } = await startApp();
const choices = await import('./business-choices');
const { useSession } = await import('@/data/session');
const { useAccountDeletion, useDeletionOverview } = await import('./account-deletion');
const { useMyProfile, useUpdateProfile, useUpdateShareLocation } = await import('./my-profile');
const { useLocationConsent, useSetLocationConsent } = await import('@/features/planning/location-consent');

test('what is saved shows at once, and leaves the rest of the settings alone', async () => {
  const { members } = await createBusiness(sandbox, { members: [{ role: 'owner' }, {}] });
  const { run } = await signIn(members[0]);
  const page = run(() => ({
    alerts: choices.useAccountSettings().data?.alerts,
    payments: choices.usePaymentSettings().data,
    saveAlerts: choices.useSaveAlertSettings('all').mutateAsync,
    savePayments: choices.useSavePaymentSettings().mutateAsync,
  }));
  await vi.waitFor(() => expect(page.current.alerts && page.current.payments).toBeDefined());

  await page.current.saveAlerts({
    job_late_start_alert_minutes: 15,
    job_overdue_progress_alert_minutes: null,
  });
  // The read that follows a save may fail; the form must not fall back to what it showed before.
  await sandbox.faults.add({ path: '/api/mobile/settings/account', method: 'GET', answer: 503 });
  await page.current.saveAlerts({ job_reminder_minutes_before: 30 });
  const saved = {
    job_late_start_alert_minutes: 15,
    job_reminder_minutes_before: 30,
    digest_frequency: 'off',
  };
  expect(page.current.alerts).toMatchObject(saved);
  const tooLong = page.current.saveAlerts({ job_reminder_minutes_before: 1441 });
  await expect(tooLong).rejects.toMatchObject({ status: 400 });

  await page.current.savePayments({ acceptedPaymentMethods: ['barter', 'cash'], iban: null });
  expect(page.current.payments).toEqual({
    acceptedPaymentMethods: ['barter', 'cash'],
    iban: null,
    canManage: true,
  });
  const asTechnician = await apiOf(sandbox, await connect(sandbox, members[1]));
  expect((await asTechnician('GET', '/settings/account')).status).toBe(403);
  expect((await asTechnician('GET', '/settings/payments')).body).toMatchObject({ canManage: false });
});

test('a member who no longer shares where they are is followed no longer', async () => {
  const { members } = await createBusiness(sandbox, { members: [{ role: 'owner' }, {}] });
  const { run } = await signIn(members[1]);
  const page = run(() => ({
    profile: useMyProfile().data,
    consent: useLocationConsent().data,
    share: useUpdateShareLocation().mutateAsync,
    agree: useSetLocationConsent().mutateAsync,
    update: useUpdateProfile().mutateAsync,
  }));
  await vi.waitFor(() => expect(page.current.consent && page.current.profile).toBeDefined());
  await page.current.share(true);
  await page.current.agree(true);
  expect(page.current.consent).toMatchObject({ upToDate: true, shareLocationEnabled: true });
  await sandbox.faults.add({ path: '/api/mobile/location/consent', method: 'GET', answer: 503 });
  await page.current.share(false);
  expect(page.current.consent).toMatchObject({ upToDate: true, shareLocationEnabled: false });
  expect(page.current.profile).toMatchObject({ shareLocationEnabled: false });

  // Somebody else has taken them off the team meanwhile.
  await sandbox.db.query(`update team_members set is_active = false where id = $1`, [members[1].id]);
  await expect(page.current.share(true)).rejects.toMatchObject({ messageKey: 'mobile.profile.noRecord' });
});

test('an owner hands the business over before their account goes; scheduled deletion can be stopped', async () => {
  const business = { name: 'Quill Heating' };
  const { id, members } = await createBusiness(sandbox, { business, members: [{ role: 'owner' }, {}] });
  const [owner, tom] = members;
  const { run } = await signIn(owner);
  const page = run(() => ({ overview: useDeletionOverview().data, ask: useAccountDeletion().mutateAsync }));
  await vi.waitFor(() =>
    expect(page.current.overview).toMatchObject({
      isOwner: true,
      purgeAfter: null,
      businessName: 'Quill Heating',
      transferCandidates: [{ id: tom.id }],
    }),
  );
  const ask = page.current.ask;
  await expect(ask({ action: 'delete-business', confirmName: 'Quill' })).rejects.toMatchObject({
    messageKey: 'errors.account.typeNameToConfirm',
    messageValues: { name: 'Quill Heating' },
  });
  await ask({ action: 'delete-business', confirmName: 'Quill Heating' });
  await vi.waitFor(() => expect(page.current.overview?.purgeAfter).not.toBeNull());
  await ask({ action: 'cancel-business' });
  await vi.waitFor(() => expect(page.current.overview?.purgeAfter).toBeNull());

  await ask({ action: 'delete-me', ownerChoice: 'transfer', successorId: tom.id });
  const left = await sandbox.db.query(
    `select id, role, is_active, user_id is not null as "canSignIn" from team_members
     where business_id = $1 order by is_active`,
    [id],
  );
  expect(left).toEqual([
    { id: owner.id, role: 'owner', is_active: false, canSignIn: false },
    { id: tom.id, role: 'owner', is_active: true, canSignIn: true },
  ]);
});

test('an account whose deletion had no answer is gone, on the phone too, and nobody brings it back', async () => {
  const { members } = await createBusiness(sandbox, { members: [{ role: 'owner' }, {}] });
  const [owner, tom] = members;
  const { run } = await signIn(tom);
  const page = run(() => ({ session: useSession().session, ask: useAccountDeletion().mutateAsync }));
  await vi.waitFor(() => expect(page.current.session).not.toBeNull());
  await sandbox.faults.add({ path: '/api/mobile/account/deletion', method: 'POST', answer: 'lost' });
  await page.current.ask({ action: 'delete-me' });
  await vi.waitFor(() => expect(page.current.session).toBeNull());

  const asOwner = await apiOf(sandbox, await connect(sandbox, owner));
  expect(await asOwner('DELETE', `/team/${tom.id}`, { active: true })).toMatchObject({
    status: 400,
    body: { key: 'mobile.gone.teamMember' },
  });
});
