/*
 * Shows the customer's and the technician's sign-off on a job and lets a member collect either.
 * JobSignatures reads both and remembers for which role the sheet is open; a SignatureSlot shows
 * one role and asks for the sheet; SignOffSheet takes the name and sends it with the drawn
 * picture. The new signature isn't passed back up: it returns to the slot through the outbox or
 * the read.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { discardItem, retryItem } from '@/data/outbox';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import {
  Badge,
  Button,
  Field,
  formatDateTime,
  type Palette,
  ReadSection,
  Section,
  SendingFileRow,
  spacing,
  type,
  useSubmit,
} from '@/ui';
import type { JobDetail } from '../job-detail';
import { type SignOffRole, useJobSignatures, useSignJob } from './sign-off';
import { SignaturePicture } from './signature-picture';
import { SigningSheet } from './signing-sheet';

const TEXTS = {
  customer: {
    label: 'common.lookup.kinds.customer',
    sign: 'mobile.signatures.signAsCustomer',
    signAgain: 'mobile.signatures.resignAsCustomer',
    title: 'jobs.signOff.customerSignature',
    placeholder: 'mobile.signatures.whoIsSigning',
    signed: 'mobile.signatures.customerSigned',
  },
  technician: {
    label: 'mobile.settings.you',
    sign: 'mobile.signatures.signAsYou',
    signAgain: 'mobile.signatures.resignAsYou',
    title: 'mobile.signatures.yourSignature',
    placeholder: 'documents.quote.yourName',
    signed: 'safetyForms.editor.showWhenSigned',
  },
} as const;

/**
 * Sets the order of the slots on the page.
 */
const ROLES: SignOffRole[] = ['customer', 'technician'];

interface JobSignaturesProps {
  jobId: string;
  job: JobDetail | undefined;
  canWrite: boolean;
  palette: Palette;
}

/** Who has signed the job off. Signing waits for no read, and no read closes the sheet. */
export function JobSignatures({ jobId, job, canWrite, palette }: JobSignaturesProps) {
  const t = useT();
  const { read, signatureOf } = useJobSignatures(jobId);
  const ownName = useSession().membership?.fullName;
  // The role is also the switch of the sheet: null keeps it closed.
  const [signing, sign] = useState<SignOffRole | null>(null);
  const initialName = signing === 'customer' ? job?.customer?.fullName : ownName;
  // ReadSection gets an empty body because the slots stand outside it: they render whatever state
  // the read is in, with what the outbox has. The sheet is mounted only while a role is set, so a
  // name typed for one signer is gone when the next one opens it.
  return (
    <Section palette={palette} title={t('mobile.signatures.signOff')}>
      {ROLES.map((role) => (
        <SignatureSlot
          key={role}
          palette={palette}
          role={role}
          ownName={ownName}
          signature={signatureOf(role)}
          onSign={canWrite ? () => sign(role) : undefined}
        />
      ))}
      <ReadSection palette={palette} read={read}>
        {() => null}
      </ReadSection>
      {signing && (
        <SignOffSheet
          palette={palette}
          jobId={jobId}
          role={signing}
          initialName={initialName ?? ''}
          onClose={() => sign(null)}
        />
      )}
    </Section>
  );
}

interface SignatureSlotProps {
  palette: Palette;
  role: SignOffRole;
  ownName: string | null | undefined;
  /** Absent as long as nobody knows. */
  signature: ReturnType<ReturnType<typeof useJobSignatures>['signatureOf']>;
  /** Absent for a member who may not collect it. */
  onSign: (() => void) | undefined;
}

function SignatureSlot({ palette, role, ownName, signature, onSign }: SignatureSlotProps) {
  const t = useT();
  const { sign, signAgain, title } = TEXTS[role];
  const { name, data, signedAt, refusal } = signature ?? {};
  // It takes both a picture and a time. A refused signature can pass this too, and then its
  // picture stays in view.
  const isSigned = Boolean(data && signedAt);
  // Decides the badge: a refused signature shows its picture but counts as not signed.
  const isTaken = isSigned && !refusal;
  // Names are compared as plain text, so a technician's signature under any name other than the
  // member's full name gets the technician label instead of the one for "you".
  const isColleagues = role === 'technician' && isSigned && name !== ownName;
  const label = isColleagues ? 'jobs.signOff.technicianSignature' : TEXTS[role].label;
  // A missing time is parsed as an empty string, which gives NaN. The caption then has nothing
  // after its dot, and formatDateTime isn't called with it.
  const when = Number.isNaN(Date.parse(signedAt ?? '')) ? '' : formatDateTime(signedAt);
  // The badge waits until something is known about the signature, but the button doesn't. Data is
  // tested again next to isSigned because the compiler can't narrow it through that flag.
  return (
    <View style={{ gap: spacing.sm, paddingBottom: spacing.sm }}>
      <View style={styles.heading}>
        <Text style={[type.label, { flex: 1, color: palette.foreground }]}>{t(label)}</Text>
        {signature && (
          <Badge
            palette={palette}
            tone={isTaken ? 'success' : 'neutral'}
            label={t(isTaken ? 'safetyForms.editor.showWhenSigned' : 'documents.safetyForm.notSigned')}
          />
        )}
      </View>
      {isSigned && data && (
        <>
          <SignaturePicture data={data} label={t(isColleagues ? label : title)} />
          <Text style={[type.caption, { color: palette.mutedForeground }]}>{`${name ?? ''} · ${when}`}</Text>
        </>
      )}
      {refusal && (
        <SendingFileRow
          palette={palette}
          status="failed"
          error={refusal.error}
          onTryAgain={() => void retryItem(refusal.id)}
          onRemove={() => void discardItem(refusal.id)}
        />
      )}
      {onSign && (
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={t(isSigned ? signAgain : sign)}
          onPress={onSign}
        />
      )}
    </View>
  );
}

interface SignOffSheetProps {
  palette: Palette;
  jobId: string;
  role: SignOffRole;
  initialName: string;
  onClose: () => void;
}

function SignOffSheet({ palette, jobId, role, initialName, onClose }: SignOffSheetProps) {
  const t = useT();
  // Undefined until the field is touched. Until then the name follows initialName, which can
  // arrive later with the job; afterwards even an emptied field stays empty and isn't filled in
  // again.
  const [typed, setTyped] = useState<string>();
  const shown = typed ?? initialName;
  // Spaces alone give an empty name and keep the save button disabled, while the field goes on
  // showing what was typed.
  const name = shown.trim();
  const { title, placeholder, signed } = TEXTS[role];
  // SigningSheet doesn't close itself after a save, so the way out is handed over here.
  const submit = useSubmit(useSignJob(jobId), {
    label: t('mobile.signatures.save'),
    leave: onClose,
    // Names the signer from the signature that was sent, not from the field.
    done: (_answer, signature) => ({ title: t(signed), description: signature.name, variant: 'success' }),
  });
  return (
    <SigningSheet
      palette={palette}
      title={t(title)}
      isReady={name !== ''}
      busy={submit.busy}
      problem={submit.problem}
      onSave={(signatureData) => submit.send({ role, name, signatureData })}
      onClose={onClose}
    >
      <Field
        palette={palette}
        label={t('common.name')}
        placeholder={t(placeholder)}
        autoCapitalize="words"
        value={shown}
        onChangeText={setTyped}
      />
    </SigningSheet>
  );
}

const styles = StyleSheet.create({
  heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
});
