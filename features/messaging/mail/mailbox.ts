import { type InfiniteData, useQuery, useQueryClient } from '@tanstack/react-query';
import { dataOf, supabase } from '@/data/backend';
import { containing } from '@/data/reading/search-text';
import { useRecord } from '@/data/reading/use-record';
import { useSession } from '@/data/session';
import { inEnglish } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { translateNow } from '@/i18n';
import { usePagedQuery, useReadWhenShown } from '@/ui';

export interface MailLabel {
  id: string;
  name: string;
  color: string;
}

/** An e-mail of the business's shared mailbox. */
export interface MailMessage {
  id: string;
  direction: 'inbound' | 'outbound';
  fromAddress: string;
  fromName: string | null;
  toAddress: string | null;
  subject: string | null;
  /** Plain text, as it came. */
  body: string;
  /** ISO 8601; when it was sent, for an outbound one. */
  receivedAt: string;
  read: boolean;
  starred: boolean;
  /** It lies in the bin. */
  deleted: boolean;
  customerId: string | null;
  customerName: string | null;
  /** The job that was made from it. */
  jobId: string | null;
  labels: MailLabel[];
}

/** "unmatched" holds what came from addresses that belong to no customer. */
export const MAIL_FOLDERS = ['inbox', 'unmatched', 'starred', 'sent', 'trash'] as const;
export type MailFolder = (typeof MAIL_FOLDERS)[number];

const COLUMNS =
  'id, customer_id, direction, from_address, from_name, to_address, subject, body, received_at, read_at, starred_at, deleted_at, job_id, customers(full_name), email_message_labels(email_labels(id, name, color))';

const PAGE_SIZE = 25;

/** A folder's e-mails, the newest first. */
export function useMail(folder: MailFolder, search: string) {
  const businessId = useSession().membership?.businessId;
  const text = search.trim();
  return usePagedQuery({
    queryKey: ['email', businessId, folder, text],
    enabled: Boolean(businessId),
    pageSize: PAGE_SIZE,
    build: () => findMail(businessId ?? '', folder, text),
    map: (rows) => rows.map(toMessage),
  });
}

function findMail(businessId: string, folder: MailFolder, text: string) {
  let mail = supabase.from('email_messages').select(COLUMNS).eq('business_id', businessId);
  mail = folder === 'trash' ? mail.not('deleted_at', 'is', null) : mail.is('deleted_at', null);
  if (folder === 'inbox' || folder === 'unmatched') mail = mail.eq('direction', 'inbound');
  if (folder === 'unmatched') mail = mail.is('customer_id', null);
  if (folder === 'starred') mail = mail.not('starred_at', 'is', null);
  if (folder === 'sent') mail = mail.eq('direction', 'outbound');
  if (text !== '') mail = mail.or(containing(text, 'from_address', 'from_name', 'subject', 'body'));
  return mail.order('received_at', { ascending: false }).order('id');
}

/** The e-mail; null when the mailbox has none with this id. Until it has been read, a list may know it already. */
export function useMailMessage(id: string) {
  const client = useQueryClient();
  const businessId = useSession().membership?.businessId;
  const message = useRecord({ key: ['email-message'], read: fetchMessage }, id);
  if (message.data !== undefined) return message;
  const lists = client.getQueriesData<InfiniteData<MailMessage[]>>({ queryKey: ['email', businessId] });
  const listed = lists.flatMap(([, list]) => list?.pages.flat() ?? []).find((known) => known.id === id);
  return { ...message, data: listed };
}

async function fetchMessage(businessId: string, id: string): Promise<MailMessage | null> {
  const data = await supabase
    .from('email_messages')
    .select(COLUMNS)
    .match({ business_id: businessId, id })
    .maybeSingle()
    .then(dataOf);
  return data && toMessage(data);
}

type MailRow = NonNullable<Awaited<ReturnType<typeof findMail>>['data']>[number];

const toMessage = (row: MailRow): MailMessage => ({
  id: row.id,
  direction: row.direction,
  fromAddress: row.from_address,
  fromName: row.from_name,
  toAddress: row.to_address,
  subject: row.subject,
  body: row.body,
  receivedAt: row.received_at,
  read: row.read_at !== null,
  starred: row.starred_at !== null,
  deleted: row.deleted_at !== null,
  customerId: row.customer_id,
  customerName: row.customers?.full_name ?? null,
  jobId: row.job_id,
  labels: row.email_message_labels
    .flatMap(({ email_labels }) => email_labels ?? [])
    .sort((one, other) => one.name.localeCompare(other.name)),
});

export type MailCounts = Record<MailFolder | 'unread', number>;

/** How much each folder holds, and how much of the inbox nobody has read. */
export function useMailCounts() {
  const businessId = useSession().membership?.businessId;
  const mayRead = useMay('customers:read');
  const counts = useQuery({
    queryKey: ['email-counts', businessId],
    queryFn: () => countMail(businessId ?? ''),
    enabled: mayRead && Boolean(businessId),
  });
  useReadWhenShown(counts);
  return counts;
}

async function countMail(businessId: string): Promise<MailCounts> {
  const all = () =>
    supabase
      .from('email_messages')
      .select('id', { count: 'exact', head: true })
      .eq('business_id', businessId);
  const kept = () => all().is('deleted_at', null);
  const received = () => kept().eq('direction', 'inbound');
  const count = async (rows: ReturnType<typeof all>) => {
    const { count: found, error } = await rows;
    if (error) throw error;
    return found ?? 0;
  };
  const [inbox, unread, unmatched, starred, sent, trash] = await Promise.all([
    count(received()),
    count(received().is('read_at', null)),
    count(received().is('customer_id', null)),
    count(kept().not('starred_at', 'is', null)),
    count(kept().eq('direction', 'outbound')),
    count(all().not('deleted_at', 'is', null)),
  ]);
  return { inbox, unread, unmatched, starred, sent, trash };
}

/** Whom an e-mail is from or, if the business sent it, to. */
export function senderLabel(message: MailMessage): string {
  if (message.direction === 'outbound') return message.toAddress ?? translateNow('jobs.sentSuccess');
  return message.customerName ?? message.fromName ?? message.fromAddress;
}

export const subjectOf = ({ subject }: MailMessage): string => subject || inEnglish('(no subject)', '–');
