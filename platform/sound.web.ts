import type { Playback, PlaybackStatus, Recording } from './sound';

/** Pages served over plain HTTP have no microphone. */
export const canRecord = (): boolean => 'mediaDevices' in navigator && 'MediaRecorder' in globalThis;
export const canPlay = (): boolean => true;

/** Browsers differ in what they can write. */
const FORMATS = [
  { mimeType: 'audio/mp4', ending: 'm4a' },
  { mimeType: 'audio/webm', ending: 'webm' },
  { mimeType: 'audio/ogg', ending: 'ogg' },
];

export async function startRecording(): Promise<Recording | null> {
  const microphone = await navigator.mediaDevices.getUserMedia({ audio: true }).catch((error) => {
    if (error instanceof DOMException && error.name === 'NotAllowedError') return null;
    throw error;
  });
  if (!microphone) return null;
  const format = FORMATS.find(({ mimeType }) => MediaRecorder.isTypeSupported(mimeType));
  const recorder = new MediaRecorder(microphone, format && { mimeType: format.mimeType });
  const parts: Blob[] = [];
  recorder.ondataavailable = ({ data }) => parts.push(data);
  recorder.start();
  let isStopped = false;
  return {
    startedAt: Date.now(),
    async stop() {
      if (isStopped) return null;
      isStopped = true;
      // A microphone that was pulled out has ended it already.
      if (recorder.state !== 'inactive') {
        await new Promise((resolve) => {
          recorder.onstop = resolve;
          recorder.stop();
        });
      }
      for (const track of microphone.getTracks()) track.stop();
      const mimeType = format?.mimeType ?? recorder.mimeType;
      const sound = new Blob(parts, { type: mimeType });
      const name = `voice-note-${Date.now()}.${format?.ending ?? 'audio'}`;
      return sound.size > 0 ? { uri: URL.createObjectURL(sound), name, mimeType } : null;
    },
  };
}

export async function startPlayback(
  url: string,
  onStatus: (status: PlaybackStatus) => void,
): Promise<Playback> {
  const player = new Audio(url);
  const report = () => {
    const { paused, currentTime, duration } = player;
    onStatus({ playing: !paused, currentTime, duration: Number.isFinite(duration) ? duration : 0 });
  };
  // What a browser has recorded itself tells its length only once its end has been looked for.
  player.addEventListener('loadedmetadata', () => {
    if (Number.isFinite(player.duration)) return;
    player.addEventListener('durationchange', () => Object.assign(player, { currentTime: 0 }), {
      once: true,
    });
    player.currentTime = 1e9;
  });
  for (const event of ['loadedmetadata', 'durationchange', 'timeupdate', 'play', 'pause', 'ended'])
    player.addEventListener(event, report);
  return {
    play: () => void player.play().catch(report),
    pause: () => player.pause(),
    release() {
      player.pause();
      player.removeAttribute('src');
    },
  };
}
