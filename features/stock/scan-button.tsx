import { type StyleProp, Text, type ViewStyle } from 'react-native';
import { useT } from '@/data/translation';
import { type Palette, type } from '@/ui';

interface ScanButtonProps {
  palette: Palette;
  label?: string;
  onScan: (code: string) => void;
  style?: StyleProp<ViewStyle>;
}

/** The camera does not read codes yet: it says so, and how to find the thing without. */
export function ScanButton({ palette }: ScanButtonProps) {
  const t = useT();
  return (
    <Text style={[type.caption, { color: palette.mutedForeground }]}>{t('mobile.scan.unavailable')}</Text>
  );
}
