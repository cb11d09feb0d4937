import { useRouter } from 'expo-router';
import { useState } from 'react';
import { Text, View } from 'react-native';
import { inEnglish, useT } from '@/data/translation';
import {
  Card,
  EmptyState,
  Field,
  FormScreen,
  type Palette,
  PermittedScreen,
  ReadPage,
  SubmitFooter,
  TickRow,
  type,
  usePalette,
  useSubmit,
} from '@/ui';
import { type ChatPerson, useChatRoster, useStartConversation } from './members';

/** The way to a conversation with one colleague, or with several. */
export function NewConversationScreen() {
  const palette = usePalette();
  const t = useT();
  return (
    <PermittedScreen title={t('mobile.chatList.newConversation')} permission="chat:access">
      <Roster palette={palette} />
    </PermittedScreen>
  );
}

function Roster({ palette }: { palette: Palette }) {
  const t = useT();
  const roster = useChatRoster();
  const nobodyElse = {
    title: t('mobile.newMessage.nobodyElse'),
    body: t('mobile.newMessage.nobodyElseHint'),
  };
  return (
    <ReadPage palette={palette} read={roster} couldNotLoad={t('mobile.catalogue.loadOneError')}>
      {(people) =>
        people.length === 0 ? (
          <EmptyState palette={palette} {...nobodyElse} />
        ) : (
          <ConversationForm palette={palette} people={people} />
        )
      }
    </ReadPage>
  );
}

function ConversationForm({ palette, people }: { palette: Palette; people: ChatPerson[] }) {
  const t = useT();
  const router = useRouter();
  const [chosen, setChosen] = useState<string[]>([]);
  const [groupName, setGroupName] = useState('');
  const isGroup = chosen.length > 1;
  const label = isGroup
    ? t('mobile.message.startGroupWith', { count: chosen.length })
    : t(chosen.length === 1 ? 'mobile.newMessage.start' : 'mobile.newMessage.pickSomebody');
  const start = useSubmit(useStartConversation(), {
    label,
    done: () => null,
    leave: ({ channelId }) => router.replace(`/message/${channelId}`),
    beginsAnew: true,
  });
  const toggle = (id: string) =>
    setChosen((ids) => (ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id]));
  return (
    <FormScreen
      palette={palette}
      footer={
        <SubmitFooter
          palette={palette}
          submit={start}
          input={chosen.length > 0 ? { memberIds: chosen, groupName: isGroup ? groupName.trim() : '' } : null}
        />
      }
    >
      <Card palette={palette} title={t('chat.new.sendTo')}>
        <View>
          {people.map(({ id, fullName }) => (
            <TickRow
              key={id}
              palette={palette}
              label={fullName}
              ticked={chosen.includes(id)}
              onPress={() => toggle(id)}
            />
          ))}
        </View>
      </Card>
      {isGroup ? (
        <Field
          palette={palette}
          label={t('mobile.newMessage.groupName')}
          placeholder={t('mobile.newMessage.groupPlaceholder')}
          hint={inEnglish(
            'Optional. Without one the group is named after who is in it.',
            t('common.lineItems.optional'),
          )}
          value={groupName}
          onChangeText={setGroupName}
        />
      ) : (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>{t('mobile.newMessage.hint')}</Text>
      )}
    </FormScreen>
  );
}
