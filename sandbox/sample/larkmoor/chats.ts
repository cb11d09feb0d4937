import type { Storage } from '../../storage';
import type { Calendar } from '../calendar';
import { photoOf } from '../pictures';
import type { Rows } from '../store';
import { BUSINESS, id, inBusiness } from './business';
import { type MemberKey, memberId } from './team';

interface Chat {
  key: string;
  name?: string;
  members: MemberKey[];
  /** Who wrote, how many minutes ago, and what; a photo goes with it when the text is empty. */
  messages: [from: MemberKey, minutesAgo: number, body: string][];
  /** Who has seen everything. */
  upToDate: MemberKey[];
}

const HOUR = 60;
const DAY = 24 * HOUR;

const CHATS: Chat[] = [
  {
    key: 'everybody',
    name: 'Larkmoor',
    members: ['helen', 'joanne', 'sam', 'tom', 'priya', 'callum', 'ewa', 'marcus'],
    messages: [
      ['helen', 6 * DAY, 'Lunch is on me on Friday. Anybody who does not eat fish?'],
      ['ewa', 6 * DAY - 20, 'Me!'],
      ['marcus', 6 * DAY - 35, 'I eat everything'],
      ['joanne', 2 * DAY, 'Timesheets by Thursday evening, please. Priya and Callum, that is you.'],
      ['callum', 2 * DAY - 12, 'On it'],
      [
        'helen',
        5 * HOUR,
        'Three new five-star reviews this week. Two of them mention clean floors. Thank you!',
      ],
      ['tom', 4 * HOUR, 'Dust sheets pay off'],
    ],
    upToDate: ['helen', 'joanne', 'tom'],
  },
  {
    key: 'engineers',
    name: 'On the road',
    members: ['tom', 'priya', 'callum', 'ewa', 'marcus', 'sam'],
    messages: [
      ['marcus', 3 * DAY, 'Has anybody got a 27 inch element in the van?'],
      ['priya', 3 * DAY - 4, 'Two. I am in Knowle until three'],
      ['marcus', 3 * DAY - 6, 'You are a star, coming over'],
      ['callum', 95, ''],
      ['callum', 94, 'Who plumbed this? The overflow goes into the loft'],
      ['tom', 80, 'That was 1987. Not us.'],
      ['ewa', 42, 'Coldharrow Lane is closed at the bridge, go round by the park'],
    ],
    upToDate: ['callum', 'ewa'],
  },
  {
    key: 'sam and ewa',
    members: ['sam', 'ewa'],
    messages: [
      ['sam', 150, 'Can you take Yusuf first? They have a baby and no heating'],
      ['ewa', 146, 'Already on my way'],
      ['ewa', 70, 'Diverter valve. Can you order one from Norrick for tomorrow?'],
      ['sam', 55, 'Done, it is there at seven. I told them you come straight after'],
    ],
    upToDate: ['sam'],
  },
  {
    key: 'tom and priya',
    members: ['tom', 'priya'],
    messages: [
      [
        'priya',
        DAY + 30,
        'Do you have a minute for the flue at Marlpit Terrace? It looks too close to the window',
      ],
      ['tom', DAY + 12, 'Thirty centimetres at least. Send a photo'],
      ['priya', DAY, 'Thirty-four. Good!'],
    ],
    upToDate: ['tom', 'priya'],
  },
  {
    key: 'helen and joanne',
    members: ['helen', 'joanne'],
    messages: [['joanne', 9 * HOUR, 'The bank wants the figures for March again. I will send them tonight.']],
    upToDate: ['joanne'],
  },
];

const lastSeen = (chat: Chat, member: MemberKey) => (chat.upToDate.includes(member) ? 1 : 12 * HOUR);

export function makeChats(calendar: Calendar, storage: Storage): Rows {
  const photo = `${BUSINESS}/chat/loft.png`;
  storage.put('chat-files', photo, photoOf('cylinder'));
  return {
    chat_channels: CHATS.map(({ key, name }) => ({
      id: id('chat', key),
      ...inBusiness,
      type: name ? 'group' : 'direct',
      name,
    })),
    chat_channel_members: CHATS.flatMap((chat) =>
      chat.members.map((member) => ({
        channel_id: id('chat', chat.key),
        team_member_id: memberId(member),
        last_read_at: calendar.ago(lastSeen(chat, member)),
      })),
    ),
    chat_messages: CHATS.flatMap(({ key, messages }) =>
      messages.map(([from, minutesAgo, body]) => ({
        id: id('message', key, minutesAgo),
        channel_id: id('chat', key),
        sender_id: memberId(from),
        body,
        attachment_name: body ? null : 'loft.png',
        attachment_storage_path: body ? null : photo,
        created_at: calendar.ago(minutesAgo),
      })),
    ),
  };
}
