import { useQuery, useQueryClient } from '@tanstack/react-query';
import { dataOf, supabase } from '@/data/backend';
import { useMyTeamMemberId } from '@/data/my-team-member';
import { touchedBy } from '@/data/reading/data-sets';
import { useRealtimeTable } from '@/data/reading/live-changes';
import { inGroups, readAll } from '@/data/reading/read-all';
import { refreshTogether } from '@/data/reading/refresh-together';
import { deleteRow } from '@/data/sending/delete-row';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';
import { useMay } from '@/data/use-may';
import { translateNow } from '@/i18n';
import { groupBy } from '@/rules';
import { isLater, marksLessThan } from '../read-marks';

/** A conversation as the list of them shows it. */
export interface ChatConversation {
  channelId: string;
  type: 'direct' | 'group';
  displayName: string;
  /** The beginning of its last message; null when that is too long ago. */
  preview: string | null;
  /** ISO 8601. */
  lastMessageAt: string | null;
  unread: number;
}

/** Refreshes what shows conversations whenever anybody in the business writes in one, starts or leaves one. */
export function useLiveChat(enabled = true): void {
  const client = useQueryClient();
  useRealtimeTable('chat_messages', 'INSERT', () => refreshTogether(client, touchedBy('chat')), enabled);
}

/** The member's conversations, the one with the newest message first. */
export function useChatChannels() {
  const businessId = useSession().membership?.businessId;
  const ownId = useMyTeamMemberId();
  const mayChat = useMay('chat:access');
  useLiveChat(mayChat);
  return useQuery({
    queryKey: ['chat-channels', businessId, ownId],
    queryFn: () => fetchConversations(businessId ?? '', ownId),
    enabled: mayChat && Boolean(businessId),
  });
}

export const useUnreadChatCount = (): number =>
  useChatChannels().data?.reduce((sum, { unread }) => sum + unread, 0) ?? 0;

async function fetchConversations(
  businessId: string,
  ownId: string | null | undefined,
): Promise<ChatConversation[]> {
  const own = ownId ? await fetchMemberships(ownId) : [];
  if (own.length === 0) return [];
  const channelIds = own.map((row) => row.channel_id);
  const [members, recent, names] = await Promise.all([
    fetchMembers(channelIds),
    fetchRecent(channelIds),
    fetchNames(businessId),
  ]);
  const membersOf = groupBy(members, (row) => row.channel_id);
  const recentIn = groupBy(recent, (row) => row.channel_id);

  const conversations = own.map(({ channel_id, last_read_at, chat_channels: channel }): ChatConversation => {
    const others = (membersOf.get(channel_id) ?? [])
      .filter((row) => row.team_member_id !== ownId)
      .map((row) => names.get(row.team_member_id) ?? translateNow('chat.unknownMember'));
    const messages = recentIn.get(channel_id) ?? [];
    const last = messages[0];
    const isGroup = channel?.type === 'group';
    return {
      channelId: channel_id,
      type: isGroup ? 'group' : 'direct',
      displayName: isGroup
        ? (channel.name ?? others.join(', '))
        : (others[0] ?? translateNow('mobile.chat.someoneWhoLeft')),
      preview:
        last === undefined
          ? null
          : last.body || last.attachment_name || translateNow('chat.layout.sentAnAttachment'),
      lastMessageAt: last?.created_at ?? null,
      unread: messages.filter((row) => row.sender_id !== ownId && isLater(row.created_at, last_read_at))
        .length,
    };
  });
  const lastOf = ({ lastMessageAt }: ChatConversation) => (lastMessageAt ? Date.parse(lastMessageAt) : 0);
  return conversations.sort((one, other) => lastOf(other) - lastOf(one));
}

const fetchMemberships = (ownId: string) =>
  readAll(() =>
    supabase
      .from('chat_channel_members')
      .select('channel_id, last_read_at, chat_channels(type, name)')
      .eq('team_member_id', ownId)
      .order('channel_id'),
  );

export const fetchMembers = (channelIds: string[]) =>
  inGroups(channelIds, (ids) =>
    readAll(() =>
      supabase
        .from('chat_channel_members')
        .select('channel_id, team_member_id')
        .in('channel_id', ids)
        .order('channel_id')
        .order('team_member_id'),
    ),
  );

/** Previews and unread counts come from the newest messages of all conversations together. */
const WINDOW = 500;

async function fetchRecent(channelIds: string[]) {
  const rows = await inGroups(channelIds, async (ids) =>
    supabase
      .from('chat_messages')
      .select('channel_id, sender_id, body, attachment_name, created_at')
      .in('channel_id', ids)
      .order('created_at', { ascending: false })
      .order('id')
      .limit(WINDOW)
      .then(dataOf),
  );
  return rows
    .sort((one, other) => Date.parse(other.created_at) - Date.parse(one.created_at))
    .slice(0, WINDOW);
}

/** Everybody who has ever worked here, by their id in the team. */
export async function fetchNames(businessId: string): Promise<Map<string, string>> {
  const people = await readAll(() =>
    supabase.from('team_members').select('id, full_name').eq('business_id', businessId).order('id'),
  );
  return new Map(people.map((person) => [person.id, person.full_name]));
}

/** Takes note of the newest message that the member has seen; a later note stays. */
export function useMarkChannelRead() {
  const ownId = useMyTeamMemberId();
  return useWrite({
    changes: 'chat-list',
    async write({ channelId, upTo }: { channelId: string; upTo: string }) {
      if (!ownId) return;
      await supabase
        .from('chat_channel_members')
        .update({ last_read_at: upTo })
        .match({ channel_id: channelId, team_member_id: ownId })
        .or(marksLessThan('last_read_at', upTo))
        .then(dataOf);
    },
  });
}

/** Deletes a conversation for everybody in it. */
export const useDeleteChannel = () =>
  useWrite({
    changes: 'chat-list',
    write: ({ channelId }: Pick<ChatConversation, 'channelId'>) =>
      deleteRow('chat_channels', { id: channelId }),
  });
