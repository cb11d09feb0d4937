import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import {
  Button,
  Card,
  confirmDestructive,
  describeError,
  ErrorText,
  Icon,
  MemberAvatar,
  MultiSelect,
  type Palette,
  PermittedScreen,
  RecordPage,
  SubmitFooter,
  spacing,
  textIsLarge,
  touch,
  type,
  usePalette,
  useSubmit,
} from '@/ui';
import {
  type ChannelMember,
  type ChatPerson,
  useAddChannelMembers,
  useChannelMembers,
  useRemoveChannelMember,
} from './members';

/** Who is in a conversation. */
export function ChannelMembersScreen() {
  const t = useT();
  const { channelId } = useLocalSearchParams<{ channelId: string }>();
  return (
    <PermittedScreen title={t('chat.members.title')} permission="chat:access">
      <Members key={channelId} channelId={channelId} />
    </PermittedScreen>
  );
}

function Members({ channelId }: { channelId: string }) {
  const palette = usePalette();
  const t = useT();
  const read = useChannelMembers(channelId);
  return (
    <RecordPage
      palette={palette}
      read={read}
      couldNotLoad={t('mobile.catalogue.loadOneError')}
      missing={{ body: t('mobile.chatMembers.gone') }}
    >
      {({ type: kind, members, addable }) => (
        <>
          <MemberList palette={palette} channelId={channelId} members={members} isGroup={kind === 'group'} />
          {kind === 'group' ? (
            <AddMembers palette={palette} channelId={channelId} people={addable} />
          ) : (
            <Card palette={palette}>
              <View style={styles.row}>
                <Icon name="information-circle-outline" size={20} color={palette.mutedForeground} />
                <Text style={[type.caption, { flex: 1, color: palette.mutedForeground }]}>
                  {t('mobile.chatMembers.directFixed')}
                </Text>
              </View>
            </Card>
          )}
        </>
      )}
    </RecordPage>
  );
}

interface MemberListProps {
  palette: Palette;
  channelId: string;
  members: ChannelMember[];
  isGroup: boolean;
}

function MemberList({ palette, channelId, members, isGroup }: MemberListProps) {
  const t = useT();
  return (
    <Card palette={palette} title={t('mobile.message.inThisConversation', { count: members.length })}>
      {members.map((member) => (
        <MemberRow
          key={member.id}
          palette={palette}
          channelId={channelId}
          member={member}
          canGo={isGroup && members.length > 1}
        />
      ))}
      {isGroup && members.length < 2 && (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {t('mobile.chatMembers.onlyYou')}
        </Text>
      )}
    </Card>
  );
}

interface MemberRowProps {
  palette: Palette;
  channelId: string;
  member: ChannelMember;
  /** The conversation goes on without them. */
  canGo: boolean;
}

function MemberRow({ palette, channelId, member, canGo }: MemberRowProps) {
  const t = useT();
  const { id, fullName, isSelf } = member;
  const remove = useSubmit(useRemoveChannelMember(channelId), {
    label: t(isSelf ? 'chat.members.leave' : 'common.remove'),
    done: () => ({
      title: isSelf ? t('chat.members.youLeft') : t('mobile.act.nameRemoved', { name: fullName }),
      variant: 'success',
    }),
  });
  const ask = () =>
    confirmDestructive({
      title: isSelf
        ? t('mobile.chatMembers.leaveConfirm')
        : t('mobile.act.removeNameConfirm', { name: fullName }),
      message: t(isSelf ? 'mobile.chatMembers.leaveBody' : 'mobile.chatMembers.removeBody'),
      cancelLabel: t('common.cancel'),
      confirmLabel: remove.label,
      onConfirm: () => remove.send(id),
    });
  return (
    <>
      <View style={styles.row}>
        <MemberAvatar palette={palette} fullName={fullName} size={36} />
        <Text
          numberOfLines={2}
          style={[type.body, styles.name, textIsLarge() && styles.besideFace, { color: palette.foreground }]}
        >
          {isSelf ? t('mobile.message.nameYou', { name: fullName }) : fullName}
        </Text>
        {canGo && (
          <Button
            variant="quiet"
            size="small"
            inline
            palette={palette}
            label={remove.label}
            busy={remove.busy}
            onPress={ask}
          />
        )}
      </View>
      <ErrorText palette={palette} message={remove.problem && describeError(remove.problem)} />
    </>
  );
}

interface AddMembersProps {
  palette: Palette;
  channelId: string;
  people: ChatPerson[];
}

function AddMembers({ palette, channelId, people }: AddMembersProps) {
  const t = useT();
  const [picked, setPicked] = useState<string[]>([]);
  // Somebody else may have added them meanwhile.
  const chosen = picked.filter((id) => people.some((person) => person.id === id));
  const add = useSubmit(useAddChannelMembers(channelId), {
    label:
      chosen.length > 1
        ? t('mobile.message.addPeopleCount', { count: chosen.length })
        : t('chat.members.add'),
    done: (_answer, added) => {
      setPicked((ids) => ids.filter((id) => !added.includes(id)));
      return { title: t('mobile.chatMembers.added'), variant: 'success' };
    },
  });
  return (
    <Card palette={palette} title={t('chat.members.addSomebody')}>
      {people.length === 0 ? (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {t('chat.members.everybodyIsIn')}
        </Text>
      ) : (
        <>
          <MultiSelect
            palette={palette}
            label={t('mobile.chatMembers.whoToAdd')}
            values={chosen}
            options={people.map(({ id, fullName }) => ({ value: id, label: fullName }))}
            placeholder={t('mobile.newMessage.pickSomebody')}
            searchable
            searchPlaceholder={t('team.searchAriaLabel')}
            hint={t('chat.members.seesHistory')}
            onChange={setPicked}
          />
          <SubmitFooter palette={palette} submit={add} input={chosen.length > 0 ? chosen : null} />
        </>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: spacing.md,
    minHeight: touch.min,
  },
  name: { flex: 1 },
  // Leaves no room for a button, which goes to the next line.
  besideFace: { flexBasis: '60%' },
});
