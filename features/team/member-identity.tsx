import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { ContactAction, EmailAction } from '@/features/sales/contact-action';
import {
  ActionRow,
  Badge,
  Button,
  Card,
  formatDay,
  MemberAvatar,
  type Palette,
  SendingFileRow,
  spacing,
  type,
  useCamera,
  useToast,
} from '@/ui';
import { roleNameFor, type TeamMemberDetail, useBusinessRoles, useUploadAvatar } from './team-members';

interface MemberIdentityProps {
  palette: Palette;
  member: TeamMemberDetail;
  isOwn: boolean;
}

/** Who they are, and how to reach them. */
export function MemberIdentity({ palette, member, isOwn }: MemberIdentityProps) {
  const t = useT();
  const { data: roles } = useBusinessRoles();
  const { id, fullName, email, phone, avatarUrl, joinedAt, isActive } = member;
  const quiet = [type.caption, { color: palette.mutedForeground }];
  return (
    <Card palette={palette}>
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: spacing.md }}>
        <MemberAvatar palette={palette} fullName={fullName} avatarUrl={avatarUrl} size={56} />
        <View style={{ flex: 1, minWidth: 0, gap: 2 }}>
          <Text numberOfLines={2} style={[type.title, { color: palette.foreground }]}>
            {fullName}
          </Text>
          {email && <Text style={quiet}>{email}</Text>}
          {joinedAt && (
            <Text style={quiet}>{`${t('team.detail.joined')} ${formatDay(joinedAt.slice(0, 10))}`}</Text>
          )}
          <View style={{ flexDirection: 'row', paddingTop: spacing.xs }}>
            {isActive ? (
              <Badge palette={palette} label={roleNameFor(member, roles)} />
            ) : (
              <Badge palette={palette} label={t('chat.members.removed')} tone="danger" />
            )}
          </View>
        </View>
      </View>
      <ActionRow>
        <ContactAction palette={palette} way="call" to={phone} />
        <ContactAction palette={palette} way="text" to={phone} />
        <EmailAction
          palette={palette}
          to={email}
          form={{ pathname: '/email/new', params: { teamMemberId: id, teamMemberName: fullName } }}
        />
      </ActionRow>
      {isOwn && <OwnPhoto palette={palette} memberId={id} hasPhoto={avatarUrl !== null} />}
    </Card>
  );
}

interface OwnPhotoProps {
  palette: Palette;
  memberId: string;
  hasPhoto: boolean;
}

/** A photo that could not be sent stays, so that it need not be taken again. */
function OwnPhoto({ palette, memberId, hasPhoto }: OwnPhotoProps) {
  const t = useT();
  const { showToast } = useToast();
  const { files, send, tryAgain, drop } = useUploadAvatar(memberId);

  const camera = useCamera({
    place: `avatar:${memberId}`,
    why: 'mobile.member.cameraWhy',
    async onShot(photo) {
      // Only the last one counts.
      for (const { id } of files) drop(id);
      if (await send(photo)) showToast({ title: t('mobile.member.photoUpdated'), variant: 'success' });
    },
  });

  return (
    <>
      {files.map(({ id, name, status, error }) => (
        <SendingFileRow
          key={id}
          palette={palette}
          name={name}
          status={status}
          error={error}
          onTryAgain={() => tryAgain(id)}
          onRemove={() => drop(id)}
        />
      ))}
      <Button
        variant="quiet"
        palette={palette}
        label={t(hasPhoto ? 'team.detail.changePhoto' : 'mobile.member.addPhoto')}
        disabled={files.some(({ status }) => status === 'sending')}
        onPress={() => void camera.open('camera')}
      />
    </>
  );
}
