import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useT } from '@/data/translation';
import { watchAppState } from '@/platform/app-state';
import { type RecordedSound, type Recording, startRecording } from '@/platform/sound';
import { tellNotAllowed } from '@/ui';

/** A recorder that is stopped sooner may have heard nothing yet, and its file can't be sent. */
const SHORTEST_MS = 1000;

/** Records what a member says. Whoever leaves the page, or puts the phone away, has finished speaking. */
export function useVoiceNote(onRecorded: (sound: RecordedSound) => void) {
  const t = useT();
  const inFront = useIsFocused();
  const started = useRef<Promise<Recording | null>>(null);
  const [isRecording, setRecording] = useState(false);
  const [error, setError] = useState<unknown>(null);

  async function start() {
    if (started.current) return;
    setError(null);
    const starting = startRecording();
    started.current = starting;
    try {
      const recording = await starting;
      // The page was left while the phone asked.
      if (started.current !== starting) return;
      setRecording(recording !== null);
      if (recording) return;
      started.current = null;
      await tellNotAllowed(t('mobile.attachments.micNotAllowed'), t('mobile.attachments.micWhy'));
    } catch (reason) {
      started.current = null;
      setError(reason);
    }
  }

  async function stop() {
    const starting = started.current;
    started.current = null;
    setRecording(false);
    try {
      const recording = await starting;
      if (!recording) return;
      const isLongEnough = Date.now() >= recording.startedAt + SHORTEST_MS;
      const sound = await recording.stop();
      if (sound && isLongEnough) onRecorded(sound);
    } catch (reason) {
      setError(reason);
    }
  }

  const leave = useEffectEvent(() => void stop());
  useEffect(() => {
    if (inFront) return () => leave();
  }, [inFront]);
  useEffect(() => {
    // Not before it runs: the system's question about the microphone covers the app, too.
    if (isRecording) return watchAppState((active) => active || leave());
  }, [isRecording]);

  return { isRecording, error, toggle: () => void (isRecording ? stop() : start()) };
}
