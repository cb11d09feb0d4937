import type { Sql } from '../../database';
import type { Calendar } from '../calendar';
import { id } from './business';
import type { KnownCustomer } from './customers';

type Channel = 'portal' | 'sms' | 'email';
/** Who wrote (the customer, when absent), how many minutes ago, by which way, and what. */
type Said = [minutesAgo: number, Channel, body: string, member?: string];

const DAY = 24 * 60;

const THREADS: Partial<Record<KnownCustomer, Said[]>> = {
  'Grace Whitcombe': [
    [
      9 * DAY,
      'portal',
      'The boiler shows F28 again. It is fine after a reset, but it comes back every night.',
    ],
    [9 * DAY - 40, 'portal', 'Thank you, Mrs Whitcombe. Tom can look at it with the service.', 'Sam Okoro'],
    [DAY + 75, 'sms', 'Is Tom still coming in the morning? I have to leave at eleven.'],
    [DAY + 60, 'sms', 'Yes, he has you down as his first visit.', 'Sam Okoro'],
    [50, 'sms', 'Lovely. The side gate is open.'],
  ],
  'Harbour Lane Lettings': [
    [3 * DAY, 'email', 'Please send the gas safety records of Wharfinger Road in one go this time.'],
    [3 * DAY - 200, 'email', 'They go out tonight, all three flats.', 'Joanne Pike'],
  ],
};

export async function storeCustomerMessages(sql: Sql, calendar: Calendar): Promise<void> {
  for (const [name, thread] of Object.entries(THREADS)) {
    for (const [minutesAgo, channel, body, member] of thread) {
      await sql.query(
        `insert into service.customer_messages (customer_id, sender, sender_name, channel, body, created_at)
         values ($1, $2, $3, $4, $5, $6)`,
        [
          id('customer', name),
          member ? 'business' : 'customer',
          member ?? name,
          channel,
          body,
          calendar.ago(minutesAgo),
        ],
      );
    }
  }
}
