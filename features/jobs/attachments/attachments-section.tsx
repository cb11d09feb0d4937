import { useState } from 'react';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { ask } from '@/platform/dialogs';
import { canPickDocuments, pickDocument } from '@/platform/documents';
import { openLink } from '@/platform/links';
import { canRecord } from '@/platform/sound';
import {
  Action,
  ActionRow,
  describeError,
  ErrorText,
  type Palette,
  ReadSection,
  Section,
  SendingFiles,
  touch,
  type,
  useCamera,
  useToast,
} from '@/ui';
import { RemovableRow } from '../removable-row';
import {
  type JobAttachment,
  useDeleteJobAttachment,
  useJobAttachments,
  useUploadJobMedia,
} from './attachments';
import { mediaIcon, opensInApp } from './media-kind';
import { MediaViewer } from './media-viewer';
import { useVoiceNote } from './voice-note';

interface JobAttachmentsProps {
  jobId: string;
  canWrite: boolean;
  palette: Palette;
}

/** Videos, voice notes and papers of the job. */
export function JobAttachments({ jobId, canWrite, palette }: JobAttachmentsProps) {
  const t = useT();
  const attachments = useJobAttachments(jobId);
  const sending = useUploadJobMedia(jobId);
  const deletion = useDeleteJobAttachment(jobId);
  const [viewed, setViewed] = useState<JobAttachment & { url: string }>();

  async function tellClosed(why: string) {
    const close = { value: 'close', label: t('common.close'), kind: 'cancel' as const };
    await ask(t('mobile.attachments.cannotOpen'), why, [close]);
  }
  const openElsewhere = (url: string) =>
    void openLink(url).catch((error) => tellClosed(describeError(error)));

  function open(file: JobAttachment) {
    const { url, contentType } = file;
    if (!url) void tellClosed(t('mobile.jobPhoto.linkFailed'));
    else if (opensInApp(contentType)) setViewed({ ...file, url });
    else openElsewhere(url);
  }

  return (
    <Section palette={palette} title={t('jobs.attachments.title')}>
      {canWrite && <AddAttachments palette={palette} jobId={jobId} send={sending.send} />}
      <SendingFiles palette={palette} sending={sending} />
      <ErrorText palette={palette} message={deletion.error && describeError(deletion.error)} />
      <ReadSection palette={palette} read={attachments}>
        {(list) =>
          list.length > 0 ? (
            <View>
              {list.map((file) => (
                <RemovableRow
                  key={file.id}
                  palette={palette}
                  icon={mediaIcon(file.contentType)}
                  name={file.name}
                  onOpen={() => open(file)}
                  removal={
                    canWrite
                      ? {
                          isEnd: true,
                          title: t('mobile.attachments.deleteConfirm'),
                          message: t('mobile.attachments.cannotRecover', { name: file.name }),
                          busy: deletion.isPending && deletion.variables === file.id,
                          onConfirm: () => deletion.mutate(file.id),
                        }
                      : undefined
                  }
                />
              ))}
            </View>
          ) : (
            sending.files.length === 0 && (
              <Text style={[type.body, { color: palette.mutedForeground }]}>
                {t('jobs.attachments.emptyState')}
              </Text>
            )
          )
        }
      </ReadSection>
      {viewed && (
        <MediaViewer
          file={viewed}
          onClose={() => setViewed(undefined)}
          onOpenExternally={(url) => {
            setViewed(undefined);
            openElsewhere(url);
          }}
        />
      )}
    </Section>
  );
}

interface AddAttachmentsProps {
  palette: Palette;
  jobId: string;
  send: ReturnType<typeof useUploadJobMedia>['send'];
}

function AddAttachments({ palette, jobId, send }: AddAttachmentsProps) {
  const t = useT();
  const camera = useCamera({
    place: `job-attachments:${jobId}`,
    kind: 'videos',
    why: 'mobile.attachments.videoWhy',
    onShot: (video) => void send(video, { name: video.name }),
  });
  const voice = useVoiceNote((sound) => void send(sound, { name: sound.name }));
  const { showToast } = useToast();
  const attach = async () => {
    try {
      const file = await pickDocument();
      if (file) await send(file, { name: file.name, kind: 'document' });
    } catch (error) {
      showToast({ title: describeError(error), variant: 'error' });
    }
  };
  return (
    <View style={{ gap: touch.gap }}>
      <ActionRow pairs>
        <Action
          palette={palette}
          icon="videocam-outline"
          label={t('mobile.attachments.record')}
          onPress={() => void camera.open('camera')}
        />
        <Action
          palette={palette}
          icon="cloud-upload-outline"
          label={t('common.upload')}
          onPress={() => void camera.open('library')}
        />
        {canPickDocuments() && (
          <Action
            palette={palette}
            icon="document-outline"
            label={t('mobile.attachments.file')}
            onPress={() => void attach()}
          />
        )}
        {canRecord() && (
          <Action
            palette={palette}
            icon={voice.isRecording ? 'stop' : 'mic-outline'}
            label={t(voice.isRecording ? 'jobs.media.stopRecording' : 'mobile.attachments.voiceNote')}
            running={voice.isRecording}
            onPress={voice.toggle}
          />
        )}
      </ActionRow>
      {voice.isRecording && (
        <Text role="status" style={[type.body, { color: palette.foreground }]}>
          {t('jobs.media.recordingInProgress')}
        </Text>
      )}
      <ErrorText palette={palette} message={voice.error ? describeError(voice.error) : null} />
    </View>
  );
}
