import { type ReactNode, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { Button, describeError, ErrorText, FullSheet, type Palette, touch, type } from '@/ui';
import { SignaturePad, type SignaturePadHandle } from './signature-pad';

interface SigningSheetProps {
  palette: Palette;
  title: string;
  /** What else is asked, above the pad; with it the pad keeps its own height. */
  children?: ReactNode;
  /** Whether that is answered. */
  isReady?: boolean;
  busy?: boolean;
  /** Why the signature could not be saved. */
  problem?: unknown;
  /** Takes the signature as a picture in a data address. The holder closes the sheet. */
  onSave: (signature: string) => void;
  onClose: () => void;
}

/** Handed to whoever signs: one thing to do, on the whole screen. */
export function SigningSheet(props: SigningSheetProps) {
  const { palette, title, children, isReady = true, busy = false, problem, onSave, onClose } = props;
  const t = useT();
  const pad = useRef<SignaturePadHandle>(null);
  const [isSigned, setSigned] = useState(false);
  const [isCapturing, setCapturing] = useState(false);
  const [message, setMessage] = useState<string | null>(null);
  const isSaving = busy || isCapturing;

  async function save() {
    setMessage(null);
    setCapturing(true);
    try {
      const signature = await pad.current?.capture();
      if (signature) onSave(signature);
      else setMessage(t('mobile.signatures.drawFirst'));
    } catch (error) {
      setMessage(describeError(error));
    } finally {
      setCapturing(false);
    }
  }

  const buttons = (
    <View style={{ flexDirection: 'row', gap: touch.gap }}>
      <Button
        variant="quiet"
        palette={palette}
        label={t('common.clear')}
        onPress={() => {
          setMessage(null);
          pad.current?.clear();
        }}
        style={{ flex: 1 }}
      />
      <Button
        palette={palette}
        label={t(isSaving ? 'siteBuilder.saving' : 'mobile.signatures.save')}
        busy={isSaving}
        disabled={!isSigned || !isReady}
        onPress={() => void save()}
        style={{ flex: 1 }}
      />
    </View>
  );
  return (
    <FullSheet palette={palette} title={title} footer={buttons} onClose={onClose}>
      {children}
      <Text style={[type.body, { color: palette.mutedForeground }]}>{t('mobile.signaturePad.hint')}</Text>
      <SignaturePad palette={palette} fill={!children} handleRef={pad} onStrokesChange={setSigned} />
      <ErrorText palette={palette} message={message ?? (problem ? describeError(problem) : null)} />
    </FullSheet>
  );
}
