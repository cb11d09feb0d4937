import { expect, test } from 'vitest';
import { insertRow } from '@/sandbox/rows';
import { createBusiness } from '@/sandbox/testing';
import { openApp, phoneOf, sandbox } from './testing';

async function createShop() {
  const business = await createBusiness(sandbox, {
    jobs: [],
    members: [{ role: 'owner' }, { permissions: ['invoices:read'] }],
  });
  await insertRow(sandbox.db, 'business_preferences', {
    business_id: business.id,
    card_reader_enabled: true,
  });
  const invoice = await insertRow(sandbox.db, 'invoices', {
    business_id: business.id,
    customer_id: business.customer.id,
    status: 'sent',
    line_items: [{ description: 'Tap', quantity: 1, unitPrice: 50, taxable: false }],
    amount_paid: 0,
  });
  const paid = () =>
    sandbox.db.query(`select amount, method from invoice_payments where invoice_id = $1`, [invoice.id]);
  return { ...business, page: `tavrel:///invoice/${invoice.id}`, paid };
}

/** Holds a card to the reader, and gives the link with which its app goes back. */
async function hold(card: 'approve' | 'decline', reader = ''): Promise<string> {
  const body = new URLSearchParams({ card });
  const answer = await fetch(reader, { method: 'POST', body, redirect: 'manual' });
  return answer.headers.get('location') ?? '';
}

const BUTTON = 'Take £50.00 by card';
const COMPLETE = '/api/mobile/reader-payments/complete';

test('a card payment outlives the app and a lost answer, and counts once', async () => {
  const { members, page, paid } = await createShop();
  const device = await phoneOf(members[0]);
  const first = openApp(device, { link: page });
  await first.tap(BUTTON);
  await expect.poll(() => first.log.opened).toHaveLength(1);
  first.end();

  const link = await hold('approve', first.log.opened[0]);
  const { userId } = members[0];
  await sandbox.faults.add({ path: COMPLETE, userId, answer: 503 });
  await sandbox.faults.add({ path: COMPLETE, userId, answer: 'lost' });
  const second = openApp(device, { link });
  // Nobody is asked for the money again.
  await second.find('Try again');
  await second.find('Balance');
  expect([BUTTON, 'Record payment', 'Issue credit note'].filter(second.isThere)).toEqual([]);
  await second.tap('Try again');
  await second.find('Paid in full');
  expect(second.isThere('Card payment taken')).toBe(false);
  await second.tap('Try again');
  await second.find('Card payment taken');
  second.followLink(link);
  await second.settled();
  await second.find('Paid in full');
  second.end();

  // The system hands a restarted app its last link again.
  const third = openApp(device, { link });
  await third.find('Paid in full');
  expect(await paid()).toEqual([{ amount: 50, method: 'card' }]);
});

test('a refused card leaves the balance, and another one pays it', async () => {
  const { members, page, paid } = await createShop();
  const app = openApp(await phoneOf(members[0]), { link: page });
  await app.tap(BUTTON);
  await expect.poll(() => app.log.opened).toHaveLength(1);
  app.followLink(await hold('decline', app.log.opened[0]));
  await app.find('The card was refused');
  expect(await paid()).toEqual([]);
  await app.tap(BUTTON);
  await expect.poll(() => app.log.opened).toHaveLength(2);
  app.followLink(await hold('approve', app.log.opened[1]));
  await app.find('Paid in full');
  expect(await paid()).toHaveLength(1);
});

test('a payment that comes back to a colleague without the right waits for somebody who has it', async () => {
  const { members, page, paid } = await createShop();
  const [owner, colleague] = members;
  const device = await phoneOf(owner);
  const first = openApp(device, { link: page });
  await first.tap(BUTTON);
  await expect.poll(() => first.log.opened).toHaveLength(1);
  first.end();
  const link = await hold('approve', first.log.opened[0]);

  device.secrets = (await phoneOf(colleague)).secrets;
  const second = openApp(device, { link });
  await second.find('Balance');
  await second.settled();
  second.end();
  expect(await paid()).toEqual([]);

  device.secrets = (await phoneOf(owner)).secrets;
  const third = openApp(device);
  await third.find('Card payment taken');
  expect(await paid()).toHaveLength(1);
});
