import { useState } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { useT } from '@/data/translation';
import { allowCodeCamera, hasCodeCamera } from '@/platform/code-camera';
import { controlEdge, Icon, type Palette, radius, spacing, Touch, tintOn, touch, type } from '@/ui';
import { ScannerView } from './scanner-view';
import { TypedCode } from './typed-code';

interface ScanButtonProps {
  palette: Palette;
  label?: string;
  /** Stands in the place of a longer label where there is little room. */
  text?: string;
  /** Gets the code trimmed and in capitals, one each time that the scanner is opened. */
  onScan: (code: string) => void;
  style?: StyleProp<ViewStyle>;
}

const PROBLEMS = { denied: 'mobile.scan.denied', unavailable: 'mobile.scan.unavailable' } as const;

/** The way to every QR code and barcode: on a box, on a bin, on a boiler. */
export function ScanButton({ palette, label, text, onScan, style }: ScanButtonProps) {
  const t = useT();
  const [state, setState] = useState<'closed' | 'open' | keyof typeof PROBLEMS>('closed');
  const Scanner = hasCodeCamera ? ScannerView : TypedCode;
  const name = label ?? t('mobile.jobUsage.scan');
  return (
    <View style={{ gap: spacing.xs }}>
      <Touch
        aria-label={name}
        onPress={async () => setState(await allowCodeCamera())}
        style={({ pressed }) => [
          {
            flexDirection: 'row',
            alignItems: 'center',
            justifyContent: 'center',
            gap: spacing.sm,
            minHeight: touch.min,
            paddingHorizontal: spacing.lg,
            borderWidth: 1,
            borderRadius: radius.sm,
            borderColor: controlEdge(palette),
            opacity: pressed ? 0.85 : 1,
          },
          style,
        ]}
      >
        <Icon name="scan-outline" size={20} color={tintOn(palette, palette.primary)} />
        <Text style={[type.label, { flexShrink: 1, color: palette.foreground }]}>{text ?? name}</Text>
      </Touch>
      {(state === 'denied' || state === 'unavailable') && (
        <Text role="status" style={[type.caption, { color: palette.mutedForeground }]}>
          {t(PROBLEMS[state])}
        </Text>
      )}
      {state === 'open' && (
        <Scanner palette={palette} label={name} onScan={onScan} onClose={() => setState('closed')} />
      )}
    </View>
  );
}
