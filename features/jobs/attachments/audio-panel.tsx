import { useEffect, useState } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { canPlay, type Playback, type PlaybackStatus, startPlayback } from '@/platform/sound';
import { Icon, Meter, type Palette, radius, spacing, Touch, type } from '@/ui';
import { playingTime } from './playing-time';

const NOT_YET: PlaybackStatus = { playing: false, currentTime: 0, duration: 0 };
const BUTTON = 72;

/** Plays a sound from the moment that it is shown. */
export function AudioPanel({ palette, uri }: { palette: Palette; uri: string }) {
  const t = useT();
  const [status, setStatus] = useState(NOT_YET);
  const [playback, setPlayback] = useState<Playback>();
  const { playing, currentTime, duration } = status;

  useEffect(() => {
    if (!canPlay()) return;
    const started = startPlayback(uri, setStatus);
    let isGone = false;
    started.then(
      (made) => {
        if (isGone) return;
        setPlayback(made);
        made.play();
      },
      (error) => console.warn('[sound] could not play', error),
    );
    return () => {
      isGone = true;
      void started.then((made) => made.release()).catch(() => undefined);
    };
  }, [uri]);

  const time = playingTime(currentTime, duration);
  const quiet = [type.caption, { color: palette.mutedForeground, fontVariant: ['tabular-nums' as const] }];
  if (!canPlay()) {
    return (
      <View style={{ flex: 1, justifyContent: 'center', padding: spacing.xl }}>
        <Text style={[type.body, { textAlign: 'center', color: palette.foreground }]}>
          {t('mobile.mediaViewer.noAudio')}
        </Text>
      </View>
    );
  }
  return (
    <View
      style={{
        flex: 1,
        alignItems: 'center',
        justifyContent: 'center',
        gap: spacing.xl,
        padding: spacing.xl,
      }}
    >
      <Touch
        aria-label={t(playing ? 'mobile.mediaViewer.pause' : 'mobile.mediaViewer.play')}
        onPress={() => (playing ? playback?.pause() : playback?.play())}
        style={({ pressed }) => ({
          width: BUTTON,
          height: BUTTON,
          alignItems: 'center',
          justifyContent: 'center',
          borderRadius: radius.pill,
          backgroundColor: palette.primary,
          opacity: pressed ? 0.85 : 1,
        })}
      >
        {duration === 0 ? (
          <ActivityIndicator color={palette.primaryForeground} />
        ) : (
          <Icon name={playing ? 'pause' : 'play'} size={32} color={palette.primaryForeground} />
        )}
      </Touch>
      <View style={{ alignSelf: 'stretch' }}>
        <Meter palette={palette} name={time} percent={duration > 0 ? (currentTime / duration) * 100 : 0} />
      </View>
      <Text style={quiet}>{time}</Text>
    </View>
  );
}
