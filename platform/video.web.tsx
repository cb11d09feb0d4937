import type { VideoProps } from './video';

export const Video = ({ uri, label }: VideoProps) => (
  // biome-ignore lint/a11y/useMediaCaption: nobody writes subtitles for what a technician films
  <video
    src={uri}
    aria-label={label}
    controls
    autoPlay
    playsInline
    disablePictureInPicture
    style={{ position: 'absolute', inset: 0, width: '100%', height: '100%', objectFit: 'contain' }}
  />
);
