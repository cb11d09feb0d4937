import { Stack } from 'expo-router';
import { useState } from 'react';
import { Text } from 'react-native';
import { inEnglish, useT } from '@/data/translation';
import {
  Button,
  Card,
  describeError,
  ErrorText,
  Field,
  formatDate,
  type Palette,
  ReadPage,
  Screen,
  Select,
  type ToastMessage,
  type,
  useClearingPhone,
  usePalette,
  useSubmit,
  useWayBack,
} from '@/ui';
import {
  type DeletionOverview,
  type DeletionRequest,
  isAccountGone,
  useAccountDeletion,
  useDeletionOverview,
} from './account-deletion';

/** Where members delete their account, and owners decide what becomes of the business. */
export function DeleteAccountScreen() {
  const palette = usePalette();
  const t = useT();
  return (
    <>
      <Stack.Screen options={{ headerShown: true, title: t('mobile.deleteAccount.title') }} />
      <ReadPage
        palette={palette}
        read={useDeletionOverview()}
        couldNotLoad={t('mobile.deleteAccount.loadError')}
      >
        {(overview) => <Deletion palette={palette} overview={overview} />}
      </ReadPage>
    </>
  );
}

interface DeletionProps {
  palette: Palette;
  overview: DeletionOverview;
}

function Deletion({ palette, overview }: DeletionProps) {
  const t = useT();
  const { isOwner, purgeAfter } = overview;
  const [typedName, setTypedName] = useState('');
  const { send, busy, problemOf } = useDeletionRequests();
  const quiet = [type.caption, { color: palette.mutedForeground }];
  const date = formatDate(purgeAfter, { month: 'long', year: 'always' });
  const nameField = (hint?: string) => (
    <Field
      palette={palette}
      label={t('mobile.deleteAccount.typeToConfirm', { name: overview.businessName })}
      hint={hint}
      value={typedName}
      onChangeText={setTypedName}
      autoCapitalize="none"
      autoCorrect={false}
    />
  );
  return (
    <Screen palette={palette} scroll>
      {purgeAfter && (
        <Card palette={palette} tone="bad" title={t('mobile.deleteAccount.isScheduled')}>
          <Text style={[type.body, { color: palette.foreground }]}>
            {inEnglish(
              `Everything is permanently deleted on ${date}. Until then nothing has changed.`,
              t('emails.businessDeletionScheduled.subject', { business: overview.businessName, date }),
            )}
          </Text>
          <ErrorText palette={palette} message={problemOf('cancel-business')} />
          {isOwner ? (
            <Button
              palette={palette}
              label={t('emails.businessDeletionScheduled.action')}
              busy={busy}
              onPress={() => send({ action: 'cancel-business' })}
            />
          ) : (
            <Text style={quiet}>{t('mobile.deleteAccount.ownerOnly')}</Text>
          )}
        </Card>
      )}
      <Card palette={palette} title={t('mobile.deleteAccount.takeYourData')}>
        <Text style={quiet}>{t('mobile.deleteAccount.exportFirst')}</Text>
      </Card>
      <OwnAccount
        palette={palette}
        overview={overview}
        typedName={typedName}
        nameField={nameField(t('mobile.deleteAccount.everybodysWork'))}
        busy={busy}
        problem={problemOf('delete-me')}
        onDelete={send}
      />
      {isOwner && !purgeAfter && (
        <Card palette={palette} title={t('mobile.deleteAccount.deleteThisBusiness')}>
          <Text style={[type.body, { color: palette.foreground }]}>
            {t('mobile.deleteAccount.everythingGoes')}
          </Text>
          <Text style={quiet}>{t('mobile.deleteAccount.thirtyDays')}</Text>
          {nameField()}
          <ErrorText palette={palette} message={problemOf('delete-business')} />
          <Button
            variant="danger"
            palette={palette}
            label={t('mobile.deleteAccount.scheduleDeletion')}
            busy={busy}
            disabled={typedName.trim() === ''}
            onPress={() => send({ action: 'delete-business', confirmName: typedName })}
          />
        </Card>
      )}
    </Screen>
  );
}

/** One request at a time, whatever it is about; its failure is told where it was sent from. */
function useDeletionRequests() {
  const t = useT();
  const goBack = useWayBack('/settings');
  const deletion = useAccountDeletion();
  const submit = useSubmit(deletion, {
    label: t('mobile.deleteAccount.title'),
    leave: ({ outcome, request }) => {
      if (request.action === 'delete-me' && !isAccountGone(request, outcome)) goBack();
    },
    done: ({ outcome, request }): ToastMessage | null => {
      if (isAccountGone(request, outcome)) return null;
      if (request.action === 'cancel-business') {
        return {
          title: t('mobile.deleteAccount.stopped'),
          description: t('mobile.deleteAccount.nothingDeleted'),
        };
      }
      return {
        title: t('mobile.deleteAccount.scheduled'),
        description: t(
          request.action === 'delete-me'
            ? 'mobile.deleteAccount.canStillStop'
            : 'mobile.deleteAccount.thirtyDaysShort',
        ),
      };
    },
  });
  return {
    send: submit.send,
    busy: submit.busy,
    problemOf: (action: DeletionRequest['action']) =>
      deletion.error && deletion.variables?.action === action ? describeError(deletion.error) : null,
  };
}

interface OwnAccountProps extends DeletionProps {
  typedName: string;
  nameField: React.ReactNode;
  busy: boolean;
  problem: string | null;
  onDelete: (request: DeletionRequest) => void;
}

function OwnAccount(props: OwnAccountProps) {
  const { palette, overview, typedName, nameField, busy, problem, onDelete } = props;
  const t = useT();
  const clearing = useClearingPhone();
  const [ownerChoice, setOwnerChoice] = useState<string | null>(null);
  const [successorId, setSuccessorId] = useState<string | null>(null);
  const { isOwner, transferCandidates } = overview;
  const label = t('mobile.deleteAccount.deleteMine');
  // Elsewhere the label of the choice says it alone.
  const choose = inEnglish(
    `You own ${overview.businessName}, so somebody has to take it on. Choose one:`,
    '',
  );

  let request: DeletionRequest | null = null;
  if (!isOwner) request = { action: 'delete-me' };
  else if (ownerChoice === 'transfer' && successorId)
    request = { action: 'delete-me', ownerChoice, successorId };
  else if (ownerChoice === 'delete-business' && typedName.trim() !== '')
    request = { action: 'delete-me', ownerChoice, confirmName: typedName };

  return (
    <Card palette={palette} title={label}>
      <Text style={[type.body, { color: palette.foreground }]}>{t('mobile.deleteAccount.whatGoes')}</Text>
      <Text style={[type.caption, { color: palette.mutedForeground }]}>
        {t('mobile.deleteAccount.workStays')}
      </Text>
      {isOwner && (
        <>
          {choose !== '' && <Text style={[type.body, { color: palette.foreground }]}>{choose}</Text>}
          <Select
            palette={palette}
            label={t('mobile.deleteAccount.whatHappens')}
            placeholder={t('mobile.deleteAccount.chooseOne')}
            value={ownerChoice}
            options={[
              ...(transferCandidates.length > 0
                ? [
                    {
                      value: 'transfer',
                      label: t('mobile.deleteAccount.handOver'),
                      detail: t('mobile.deleteAccount.handOverBody'),
                    },
                  ]
                : []),
              {
                value: 'delete-business',
                label: t('mobile.deleteAccount.deleteBusiness'),
                detail: t('mobile.deleteAccount.everybodysWork30'),
              },
            ]}
            onChange={setOwnerChoice}
          />
          {ownerChoice === 'transfer' && (
            <Select
              palette={palette}
              label={t('mobile.deleteAccount.newOwner')}
              placeholder={t('mobile.deleteAccount.chooseSomebody')}
              value={successorId}
              options={transferCandidates.map(({ id, full_name, email }) => ({
                value: id,
                label: full_name,
                detail: email,
              }))}
              onChange={setSuccessorId}
            />
          )}
          {ownerChoice === 'delete-business' && nameField}
        </>
      )}
      <ErrorText palette={palette} message={problem} />
      <Button
        variant="danger"
        palette={palette}
        label={label}
        busy={busy}
        disabled={request === null}
        // The account takes along what still waits on this phone.
        onPress={() =>
          request && void clearing(() => onDelete(request), { title: label, confirmLabel: label })
        }
      />
    </Card>
  );
}
