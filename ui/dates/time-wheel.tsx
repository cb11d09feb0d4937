import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { accentEdge, controlEdge, type Palette, radius, spacing, touch, type } from '../theme/theme';
import { Touch } from '../touch';
import { Column, ROW } from './wheel-column';

const HOURS = Array.from({ length: 24 }, (_, hour) => hour);
const MINUTES = Array.from({ length: 60 }, (_, minute) => minute);

/** Minutes after midnight as "09:05". */
export const timeLabel = (minutes: number): string =>
  [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0')).join(':');

/** The device's time now, back to the last half hour, in minutes after midnight. */
export function lastHalfHour(): number {
  const now = new Date();
  return now.getHours() * 60 + (now.getMinutes() < 30 ? 0 : 30);
}

interface TimeWheelProps {
  label: string;
  palette: Palette;
  /** Minutes after midnight; null for no time. */
  value: number | null;
  onChange: (minutes: number | null) => void;
  /** Offers the choice of no time under these words. */
  allowNone?: string;
}

export function TimeWheel({ label, palette, value, onChange, allowNone }: TimeWheelProps) {
  const t = useT();
  const none = value === null;
  const shown = value ?? 0;
  const [hour, minute] = [Math.floor(shown / 60), shown % 60];
  return (
    <View style={{ gap: spacing.sm }}>
      <View style={{ flexDirection: 'row', justifyContent: 'space-between', gap: spacing.sm }}>
        <Text style={[type.label, { flexShrink: 1, color: palette.foreground }]}>{label}</Text>
        <Text style={[type.label, { color: palette.mutedForeground, fontVariant: ['tabular-nums'] }]}>
          {none ? allowNone : timeLabel(value)}
        </Text>
      </View>
      {allowNone !== undefined && (
        <Touch
          role="checkbox"
          aria-checked={none}
          onPress={() => onChange(none ? shown : null)}
          style={({ pressed }) => ({
            alignSelf: 'flex-start',
            minHeight: touch.min - 8,
            justifyContent: 'center',
            paddingHorizontal: spacing.md,
            paddingVertical: spacing.xs,
            borderWidth: 1,
            borderRadius: radius.md,
            borderColor: none ? accentEdge(palette) : controlEdge(palette),
            backgroundColor: none ? palette.primary : 'transparent',
            opacity: pressed ? 0.8 : 1,
          })}
        >
          <Text style={[type.label, { color: none ? palette.primaryForeground : palette.mutedForeground }]}>
            {allowNone}
          </Text>
        </Touch>
      )}
      <View
        style={{
          flexDirection: 'row',
          alignItems: 'center',
          justifyContent: 'center',
          gap: spacing.sm,
          height: 5 * ROW,
        }}
      >
        <View
          style={{
            position: 'absolute',
            left: 0,
            right: 0,
            top: 2 * ROW,
            height: ROW,
            borderTopWidth: 1,
            borderBottomWidth: 1,
            borderRadius: radius.sm,
            borderColor: palette.border,
            backgroundColor: palette.accentSoft,
            pointerEvents: 'none',
          }}
        />
        <View style={{ opacity: none ? 0.4 : 1 }}>
          <Column
            label={t('mobile.timeWheel.hour', { label })}
            palette={palette}
            values={HOURS}
            value={hour}
            onChange={(next) => onChange(next * 60 + minute)}
          />
        </View>
        <Text
          aria-hidden
          maxFontSizeMultiplier={1.4}
          style={[type.title, { color: palette.foreground, paddingBottom: 2 }]}
        >
          :
        </Text>
        <View style={{ opacity: none ? 0.4 : 1 }}>
          <Column
            label={t('mobile.timeWheel.minute', { label })}
            palette={palette}
            values={MINUTES}
            value={minute}
            onChange={(next) => onChange(hour * 60 + next)}
          />
        </View>
      </View>
    </View>
  );
}
