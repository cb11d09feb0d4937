import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useIsOnline } from '@/data/connectivity';
import { useT } from '@/data/translation';
import { preciseFix } from '@/features/planning/location-fix';
import { openLink } from '@/platform/links';
import type { Position } from '@/platform/location';
import {
  Button,
  describeError,
  ErrorText,
  type Palette,
  SendingFileRow,
  Touch,
  tintOn,
  touch,
  type,
  useToast,
} from '@/ui';
import { Question } from './answer-row';
import { useKeptLocation } from './kept-location';
import type { SafetyFieldProps } from './safety-field';

/** Where the member stood when they were asked. */
export function LocationField({ palette, jobId, formId, field, label, disabled }: SafetyFieldProps) {
  const t = useT();
  const { showToast } = useToast();
  const kept = useKeptLocation(formId, field.id, jobId);
  const goesByItself = !useIsOnline() && kept.waits;
  const [isFinding, setFinding] = useState(false);
  const [message, setMessage] = useState<string | null>(null);

  async function send() {
    if (await kept.send()) showToast({ title: t('mobile.safety.locationRecorded'), variant: 'success' });
  }

  async function record() {
    setMessage(null);
    setFinding(true);
    const found = await preciseFix();
    setFinding(false);
    if (found.ok) {
      kept.keep(found.fix);
      await send();
    } else
      setMessage(t(found.reason === 'denied' ? 'mobile.safety.locationOff' : 'mobile.safety.noPosition'));
  }

  const { gpsLat: latitude, gpsLng: longitude, gpsAccuracy: accuracy = null } = field;
  const isRecorded = latitude != null && longitude != null;
  return (
    <Question palette={palette} label={label}>
      {isRecorded && <Place palette={palette} position={{ latitude, longitude, accuracy }} />}
      {kept.value && !kept.isSending && (
        <SendingFileRow
          palette={palette}
          name={placeText(kept.value)}
          status={goesByItself ? 'waiting' : 'failed'}
          error={goesByItself ? undefined : describeError(kept.error ?? t('mobile.queue.didNotWork'))}
          onTryAgain={() => void send()}
          onRemove={kept.drop}
        />
      )}
      {!disabled && (
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={t(isRecorded ? 'mobile.safety.recordAgain' : 'mobile.safety.recordLocation')}
          busy={isFinding || kept.isSending}
          onPress={() => void record()}
        />
      )}
      <ErrorText palette={palette} message={message} />
    </Question>
  );
}

function placeText({ latitude, longitude, accuracy }: Position): string {
  const place = `${latitude.toFixed(5)}, ${longitude.toFixed(5)}`;
  return accuracy ? `${place} (±${Math.round(accuracy)}m)` : place;
}

/** Leads to a map with a mark there. */
function Place({ palette, position }: { palette: Palette; position: Position }) {
  const { latitude, longitude } = position;
  const map = `https://www.openstreetmap.org/?mlat=${latitude}&mlon=${longitude}#map=17/${latitude}/${longitude}`;
  return (
    <Touch role="link" onPress={() => void openLink(map).catch(() => undefined)} style={styles.place}>
      <Text style={[type.body, { color: tintOn(palette, palette.primary) }]}>{placeText(position)}</Text>
    </Touch>
  );
}

const styles = StyleSheet.create({ place: { minHeight: touch.min, justifyContent: 'center' } });
