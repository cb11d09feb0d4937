import { Text, View } from 'react-native';
import { type Palette, type } from '@/ui';

interface FigureProps {
  palette: Palette;
  label: string;
  value: string;
  /** The colour of the value. */
  tone?: string;
}

/** The one number of a card that is read first. */
export function Figure({ palette, label, value, tone = palette.foreground }: FigureProps) {
  return (
    <View accessible style={{ alignItems: 'center', gap: 2 }}>
      <Text
        style={[
          type.overline,
          { textTransform: 'uppercase', textAlign: 'center', color: palette.mutedForeground },
        ]}
      >
        {label}
      </Text>
      <Text
        adjustsFontSizeToFit
        numberOfLines={1}
        style={[type.display, { fontVariant: ['tabular-nums'], color: tone }]}
      >
        {value}
      </Text>
    </View>
  );
}
