import { useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { CodeCamera } from '@/platform/code-camera';
import { useEdgeInsets } from '@/platform/safe-area';
import { normaliseBarcode } from '@/rules';
import { Icon, type Palette, radius, spacing, Touch, touch, type, WholeScreen } from '@/ui';

export interface ScannerProps {
  palette: Palette;
  /** Says what is being scanned. */
  label: string;
  onScan: (code: string) => void;
  onClose: () => void;
}

/** The camera over the whole screen, until it has read one code. */
export function ScannerView({ palette, label, onScan, onClose }: ScannerProps) {
  const t = useT();
  const { bottom } = useEdgeInsets();
  // Many a box carries a second code, and the camera goes on reading while the view closes.
  const isDone = useRef(false);
  function read(text: string) {
    const code = normaliseBarcode(text);
    if (!code || isDone.current) return;
    isDone.current = true;
    onScan(code);
    onClose();
  }
  return (
    <WholeScreen label={label} onClose={onClose}>
      <View style={styles.screen}>
        <CodeCamera onRead={read} />
        <View style={[styles.frame, { borderColor: palette.success }]} />
        <View style={[styles.bar, { paddingBottom: spacing.lg + bottom }]}>
          <Text style={[type.body, styles.hint]}>{t('mobile.scan.aim')}</Text>
          <Touch
            aria-label={t('vehicles.pick.stopScanning')}
            onPress={onClose}
            style={({ pressed }) => [styles.stop, pressed && { opacity: 0.7 }]}
          >
            <Icon name="close" size={20} color="white" />
            <Text style={[type.label, { color: 'white' }]}>{t('jobs.media.stopRecording')}</Text>
          </Touch>
        </View>
      </View>
    </WholeScreen>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: 'black' },
  frame: { width: '75%', height: 140, borderWidth: 2, borderRadius: radius.md, pointerEvents: 'none' },
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.lg,
    backgroundColor: 'rgba(0, 0, 0, 0.6)',
  },
  hint: { color: 'white', textAlign: 'center' },
  stop: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: touch.min,
    paddingHorizontal: spacing.xl,
    borderWidth: 1,
    borderColor: 'white',
    borderRadius: radius.pill,
  },
});
