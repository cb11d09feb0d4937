import { useQuery } from '@tanstack/react-query';
import { ApiError, apiDelete, apiGet, apiPost } from '@/data/api';
import { pathId } from '@/data/api-path';
import { supabase } from '@/data/backend';
import { useMyTeamMemberId } from '@/data/my-team-member';
import { readAll } from '@/data/reading/read-all';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';
import { groupBy } from '@/rules';
import { fetchMembers } from './conversations';

export interface ChatPerson {
  /** Their id in the team. */
  id: string;
  fullName: string;
}

export interface ChannelMember extends ChatPerson {
  isSelf: boolean;
}

export interface ChannelMembers {
  type: 'direct' | 'group';
  members: ChannelMember[];
  /** Who could be added. */
  addable: ChatPerson[];
}

/** With whom the member can start a conversation, by name. */
export function useChatRoster() {
  const businessId = useSession().membership?.businessId;
  const ownId = useMyTeamMemberId();
  return useQuery({
    queryKey: ['chat-roster', businessId, ownId],
    queryFn: () => fetchRoster(businessId ?? '', ownId),
    enabled: Boolean(businessId),
  });
}

async function fetchRoster(businessId: string, ownId: string | null | undefined): Promise<ChatPerson[]> {
  const people = await readAll(() =>
    supabase
      .from('team_members')
      .select('id, full_name')
      .match({ business_id: businessId, is_active: true })
      .order('full_name')
      .order('id'),
  );
  return people.filter(({ id }) => id !== ownId).map((row) => ({ id: row.id, fullName: row.full_name }));
}

/** The service gives the one conversation that two people have, but a new group each time it is asked. */
export function useStartConversation() {
  const ownId = useMyTeamMemberId();
  return useWrite({
    changes: 'chat',
    write: (wanted: { memberIds: string[]; groupName: string }) =>
      apiPost<{ channelId: string }>('/api/mobile/chat/channels', wanted),
    place: 'new-chat',
    once: {
      find: async ({ memberIds }) => (memberIds.length > 1 ? findGroupsOf([ownId, ...memberIds]) : []),
      answer: ([channelId = '']) => ({ channelId }),
    },
  });
}

async function findGroupsOf(people: (string | null | undefined)[]): Promise<string[]> {
  const groups = await readAll(() =>
    supabase.from('chat_channels').select('id').eq('type', 'group').order('id'),
  );
  const membersOf = groupBy(await fetchMembers(groups.map(({ id }) => id)), (row) => row.channel_id);
  const isSame = ([, members]: [string, { team_member_id: string }[]]) =>
    members.length === people.length && members.every((row) => people.includes(row.team_member_id));
  return [...membersOf].filter(isSame).map(([channelId]) => channelId);
}

const membersPath = (channelId: string) => `/api/mobile/chat/channels/${pathId(channelId)}/members`;

/** Who is in the conversation; null for somebody who is not, or no longer. */
export const useChannelMembers = (channelId: string) =>
  useQuery({
    queryKey: ['chat-members', channelId],
    queryFn: () =>
      apiGet<ChannelMembers>(membersPath(channelId)).catch((error) => {
        if (error instanceof ApiError && [403, 404].includes(error.status)) return null;
        throw error;
      }),
    enabled: channelId !== '',
  });

export const useAddChannelMembers = (channelId: string) =>
  useWrite({
    changes: 'chat',
    id: channelId,
    write: (memberIds: string[]) => apiPost(membersPath(channelId), { memberIds }),
  });

/** Takes somebody out by their id in the team; with the member's own id they leave. */
export const useRemoveChannelMember = (channelId: string) =>
  useWrite({
    changes: 'chat',
    id: channelId,
    write: (teamMemberId: string) => apiDelete(membersPath(channelId), { teamMemberId }),
  });
