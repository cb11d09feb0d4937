import { useMutation } from '@tanstack/react-query';
import { type ReactNode, useRef, useState } from 'react';
import { type HostInstance, StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { drawingAsJpeg, type Ink } from '@/platform/drawn-picture';
import { KeyboardSpace } from '@/platform/keyboard-space';
import { Picture } from '@/platform/picture';
import {
  Button,
  confirmDestructive,
  describeError,
  ErrorText,
  Field,
  type Palette,
  Screen,
  StrokeCanvas,
  spacing,
  touch,
  type,
  useSubmit,
  useToast,
  useWayBack,
} from '@/ui';
import { photoStage } from './photo-stages';
import { type JobPhoto, useDeleteJobPhoto, useSendMarkup } from './photos';
import { strokePath } from './stroke-path';

interface PhotoCanvasProps {
  palette: Palette;
  photo: JobPhoto & { jobId: string };
}

const GROUND = '#000000';
const INK: Ink = { color: '#ff3b30', width: 4 };

/** The photo and what is drawn on it, with the tools below. */
export function PhotoCanvas({ palette, photo }: PhotoCanvasProps) {
  const t = useT();
  const canvas = useRef<HostInstance>(null);
  const [strokes, setStrokes] = useState<readonly string[] | null>(null);
  const [size, setSize] = useState({ width: 0, height: 0 });
  const { url, path, caption, stage } = photo;
  const label = caption ?? t(photoStage(stage).labelKey);

  async function takePicture(): Promise<string> {
    if (!canvas.current || !strokes) throw new Error('Nothing is drawn.');
    return drawingAsJpeg({
      view: canvas.current,
      strokes,
      ink: INK,
      background: GROUND,
      photo: url ?? undefined,
    });
  }

  return (
    <Screen palette={palette}>
      <KeyboardSpace>
        <View
          style={styles.place}
          onLayout={({ nativeEvent: { layout } }) => {
            // What is drawn stays where it is on the photo while the keyboard takes room.
            if (!strokes?.length) setSize({ width: layout.width, height: layout.height });
          }}
        >
          <View ref={canvas} collapsable={false} style={[size, { backgroundColor: GROUND }]}>
            {url ? (
              <Picture
                whole
                drawnOn
                uri={url}
                cacheKey={path}
                label={label}
                style={StyleSheet.absoluteFill}
              />
            ) : (
              <Text style={[type.caption, styles.missing]}>{t('mobile.jobPhoto.linkFailed')}</Text>
            )}
            {strokes && (
              <StrokeCanvas
                label={t('jobs.photos.markupTitle')}
                strokes={strokes}
                ink={INK}
                pathOf={strokePath}
                onStroke={(stroke) => setStrokes((all) => [...(all ?? []), stroke])}
              />
            )}
          </View>
        </View>
        <View style={styles.bar}>
          {strokes ? (
            <Drawing
              palette={palette}
              photo={photo}
              strokes={strokes}
              onChange={setStrokes}
              takePicture={takePicture}
            />
          ) : (
            <About palette={palette} photo={photo} onMarkUp={() => setStrokes([])} />
          )}
        </View>
      </KeyboardSpace>
    </Screen>
  );
}

interface AboutProps extends PhotoCanvasProps {
  onMarkUp: () => void;
}

function About({ palette, photo, onMarkUp }: AboutProps) {
  const t = useT();
  const canWrite = useMay('jobs:write');
  const { id, jobId, url, stage, caption } = photo;
  const remove = useSubmit(useDeleteJobPhoto(jobId), {
    label: t('common.delete'),
    leave: useWayBack(`/job/${jobId}`),
    done: () => ({ title: t('mobile.jobPhoto.deleted') }),
  });
  const ask = () =>
    confirmDestructive({
      title: t('mobile.job.deletePhotoConfirm'),
      message: t('mobile.jobPhoto.cannotRecover'),
      cancelLabel: t('mobile.common.keep'),
      onConfirm: () => remove.send(id),
    });
  return (
    <>
      <View>
        <Text style={[type.heading, { color: palette.foreground }]}>{t(photoStage(stage).labelKey)}</Text>
        {caption && (
          <Text numberOfLines={2} style={[type.body, { color: palette.mutedForeground }]}>
            {caption}
          </Text>
        )}
      </View>
      <ErrorText palette={palette} message={remove.problem && describeError(remove.problem)} />
      {canWrite && (
        <Buttons>
          <Button
            variant="quiet"
            palette={palette}
            label={t('jobs.photos.markup')}
            disabled={!url}
            style={styles.button}
            onPress={onMarkUp}
          />
          <Button
            variant="danger"
            palette={palette}
            label={remove.label}
            busy={remove.busy}
            style={styles.button}
            onPress={ask}
          />
        </Buttons>
      )}
    </>
  );
}

interface DrawingProps extends PhotoCanvasProps {
  strokes: readonly string[];
  /** Null ends the drawing. */
  onChange: (strokes: readonly string[] | null) => void;
  takePicture: () => Promise<string>;
}

function Drawing({ palette, photo, strokes, onChange, takePicture }: DrawingProps) {
  const t = useT();
  const { showToast } = useToast();
  const [note, setNote] = useState('');
  const { id, jobId, caption } = photo;
  const send = useSendMarkup(jobId, id);

  /** Done once the phone keeps the picture: the job's page shows how it goes on. */
  async function keep() {
    const picture = { uri: await takePicture(), name: 'markup.jpg', mimeType: 'image/jpeg' };
    const about = note.trim();
    await new Promise<void>((resolve, reject) => {
      send(picture, about ? { caption: about } : {}, resolve).then((hasArrived) => {
        if (hasArrived) showToast({ title: t('jobs.photos.markupSaved'), variant: 'success' });
      }, reject);
    });
  }
  const save = useSubmit(useMutation({ mutationFn: keep }), {
    label: t('common.save'),
    leave: useWayBack(`/job/${jobId}`),
    done: () => null,
    couldNot: t('mobile.jobPhoto.markupFailed'),
  });

  const quiet = { palette, variant: 'quiet', size: 'small', style: styles.button } as const;
  return (
    <>
      <Field
        palette={palette}
        label={caption ? t('mobile.jobPhoto.markedUp', { caption }) : t('mobile.jobPhoto.markupHint')}
        value={note}
        onChangeText={setNote}
      />
      <Buttons>
        <Button
          {...quiet}
          label={t('common.undo')}
          disabled={strokes.length === 0 || save.busy}
          onPress={() => onChange(strokes.slice(0, -1))}
        />
        <Button {...quiet} label={t('common.cancel')} disabled={save.busy} onPress={() => onChange(null)} />
        <Button
          palette={palette}
          size="small"
          style={styles.button}
          label={save.label}
          busy={save.busy}
          disabled={strokes.length === 0}
          onPress={() => save.send()}
        />
      </Buttons>
      <Text style={[type.caption, { color: palette.mutedForeground }]}>
        {t('mobile.jobPhoto.savedAsNew')}
      </Text>
    </>
  );
}

const Buttons = ({ children }: { children: ReactNode }) => <View style={styles.buttons}>{children}</View>;

const styles = StyleSheet.create({
  place: { flex: 1, overflow: 'hidden', backgroundColor: GROUND },
  missing: { margin: 'auto', padding: spacing.xl, textAlign: 'center', color: '#ffffff' },
  bar: { gap: spacing.md, paddingHorizontal: spacing.lg, paddingTop: spacing.md },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: touch.gap },
  button: { flexGrow: 1, flexBasis: 0 },
});
