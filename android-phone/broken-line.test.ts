import { expect, test } from 'vitest';
import { insertRow } from '@/sandbox/rows';
import { createBusiness, PHOTO } from '@/sandbox/testing';
import { openApp, phoneOf, sandbox } from './testing';

/** What the service has stored once the phone has nothing more to send. */
async function stored(app: ReturnType<typeof openApp>, query: string, id: string) {
  const read = () => sandbox.db.query(query, [id]);
  await expect.poll(read).not.toEqual([]);
  await app.settled();
  return read();
}

test('£20 in cash arrives once when the line breaks before the answer', async () => {
  const { id, members, customer } = await createBusiness(sandbox, { jobs: [], members: [{ role: 'owner' }] });
  const [owner] = members;
  const invoice = await insertRow(sandbox.db, 'invoices', {
    business_id: id,
    customer_id: customer.id,
    status: 'sent',
    line_items: [{ description: 'Tap', quantity: 1, unitPrice: 50, taxable: false }],
    amount_paid: 0,
  });
  const app = openApp(await phoneOf(owner), { link: `tavrel:///invoice/${invoice.id}` });
  await app.tap('Record payment');
  await app.type('Amount', '20');
  const path = '/api/mobile/invoices/*/payments';
  await sandbox.faults.add({ path, method: 'POST', userId: owner.userId, answer: 'lost' });
  await app.tap('Record payment');
  const payments = 'select amount, method from invoice_payments where invoice_id = $1';
  expect(await stored(app, payments, invoice.id)).toEqual([{ amount: 20, method: 'cash' }]);
});

test('a photo arrives once when the line breaks before the answer', async () => {
  const { members } = await createBusiness(sandbox, { jobs: [], members: [{}, {}] });
  const [anna] = members;
  const device = await phoneOf(anna);
  device.nextItems.push({ name: 'Öltank.jpg', type: 'image/jpeg', bytes: Buffer.from(PHOTO) });
  const app = openApp(device, { link: 'tavrel:///message/new' });
  await app.tap('Tom Reed');
  await app.tap('Start the conversation');
  await app.tap('Attach a photo');
  await app.answer('Choose from photos');
  await app.find('Öltank.jpg');
  const path = '/api/mobile/chat/messages';
  await sandbox.faults.add({ path, method: 'POST', userId: anna.userId, answer: 'lost' });
  await app.tap('Send');
  const messages = 'select attachment_name from chat_messages where sender_id = $1';
  expect(await stored(app, messages, anna.id)).toEqual([{ attachment_name: 'Öltank.jpg' }]);
});
