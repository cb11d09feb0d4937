import { useEffect, useState } from 'react';
import { Text, useWindowDimensions } from 'react-native';
import { useT } from '@/data/translation';
import { keepAwake } from '@/platform/keep-awake';
import { SvgPicture } from '@/platform/svg-picture';
import { type Palette, radius, spacing, Touch, type, WholeScreen } from '@/ui';

interface QrViewProps {
  palette: Palette;
  /** A complete SVG document. */
  svg: string;
  name: string;
  /** What the code holds, in words. */
  caption: string;
  size?: number;
}

/** A small code, which a tap shows as large as the phone can. */
export function QrView({ palette, svg, name, caption, size = 96 }: QrViewProps) {
  const t = useT();
  const [open, setOpen] = useState(false);
  return (
    <>
      <Touch
        aria-label={t('mobile.qrView.showFullScreen', { name })}
        onPress={() => setOpen(true)}
        style={({ pressed }) => ({
          alignSelf: 'flex-start',
          padding: spacing.xs,
          borderWidth: 1,
          borderColor: palette.border,
          borderRadius: radius.sm,
          backgroundColor: 'white',
          opacity: pressed ? 0.7 : 1,
        })}
      >
        <SvgPicture svg={svg} size={size} />
      </Touch>
      {open && <FullCode svg={svg} name={name} caption={caption} onClose={() => setOpen(false)} />}
    </>
  );
}

type FullCodeProps = Pick<QrViewProps, 'svg' | 'name' | 'caption'> & { onClose: () => void };

/** White in the dark look too: a scanner needs the contrast. */
function FullCode({ svg, name, caption, onClose }: FullCodeProps) {
  const t = useT();
  const { width, height } = useWindowDimensions();
  useEffect(keepAwake, []);
  return (
    <WholeScreen comes="fade" label={name} onClose={onClose}>
      <Touch
        unseen
        aria-label={t('common.close')}
        onPress={onClose}
        style={{
          flex: 1,
          alignItems: 'center',
          justifyContent: 'center',
          gap: spacing.sm,
          padding: spacing.xxl,
          backgroundColor: 'white',
        }}
      >
        <SvgPicture svg={svg} size={Math.min(width, height) - 2 * spacing.xxl} />
        <Text numberOfLines={2} style={[type.title, { color: 'black', textAlign: 'center' }]}>
          {name}
        </Text>
        <Text
          selectable
          numberOfLines={2}
          style={[type.caption, { color: '#57534e', textAlign: 'center', fontVariant: ['tabular-nums'] }]}
        >
          {caption}
        </Text>
        <Text style={[type.caption, { color: '#78716c' }]}>{t('mobile.qrView.tapToClose')}</Text>
      </Touch>
    </WholeScreen>
  );
}
