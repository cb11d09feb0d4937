import { type ComponentRef, useEffect, useRef } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  Platform,
  ScrollView,
  StyleSheet,
  Text,
} from 'react-native';
import { type Palette, type } from '../theme/theme';
import { OffTheGround } from '../thumb';
import { Touch } from '../touch';

export const ROW = 40;
const HEIGHT = 5 * ROW;
const SETTLE_MS = 80;

const styles = StyleSheet.create({
  column: { flexGrow: 0, width: 64, height: HEIGHT },
  rows: { paddingVertical: (HEIGHT - ROW) / 2 },
  row: { height: ROW, justifyContent: 'center' },
  number: { textAlign: 'center', fontVariant: ['tabular-nums'] },
});

type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>;

const IN_BROWSER = Platform.OS === 'web';

/** At once in a browser, which tells of the rows on the way as if the member turned to them. */
const turnTo = (row: number, wheel: ComponentRef<typeof ScrollView> | null, animated = !IN_BROWSER) =>
  wheel?.scrollTo({ y: row * ROW, animated });

interface ColumnProps {
  label: string;
  palette: Palette;
  values: readonly number[];
  value: number;
  onChange: (value: number) => void;
}

/** One snapping wheel. It reports the row it comes to rest on, never those that pass by. */
export function Column({ label, palette, values, value, onChange }: ColumnProps) {
  const scroll = useRef<ComponentRef<typeof ScrollView>>(null);
  const index = Math.max(0, values.indexOf(value));
  const shown = useRef<number | null>(null);
  const settling = useRef<ReturnType<typeof setTimeout>>(undefined);

  // The other wheel may have turned since this one began to settle: its news is in the newest `onChange`.
  const report = useRef(onChange);
  useEffect(() => {
    report.current = onChange;
  });

  useEffect(() => () => clearTimeout(settling.current), []);
  useEffect(() => {
    if (shown.current === null || shown.current === index) return;
    // What was settling is the row from before: reported now, it would undo what a colleague has corrected.
    clearTimeout(settling.current);
    shown.current = index;
    turnTo(index, scroll.current);
  }, [index]);

  const rest = (offset: number) => {
    clearTimeout(settling.current);
    const row = Math.min(values.length - 1, Math.max(0, Math.round(offset / ROW)));
    const next = values[row];
    if (row === shown.current || next === undefined) return;
    shown.current = row;
    report.current(next);
  };
  const restSoon = ({ nativeEvent }: ScrollEvent) => {
    // A browser turns what it hides back to the top.
    if (nativeEvent.layoutMeasurement.height === 0) return;
    const offset = nativeEvent.contentOffset.y;
    clearTimeout(settling.current);
    settling.current = setTimeout(() => {
      rest(offset);
      if (offset % ROW !== 0) turnTo(Math.round(offset / ROW), scroll.current);
    }, SETTLE_MS);
  };

  return (
    <ScrollView
      ref={scroll}
      accessibilityLabel={label}
      style={styles.column}
      contentContainerStyle={styles.rows}
      showsVerticalScrollIndicator={false}
      nestedScrollEnabled
      snapToInterval={ROW}
      decelerationRate="fast"
      onLayout={() => {
        if (shown.current !== null) return;
        shown.current = index;
        turnTo(index, scroll.current, false);
      }}
      onScrollEndDrag={restSoon}
      onMomentumScrollBegin={() => clearTimeout(settling.current)}
      onMomentumScrollEnd={(event) => rest(event.nativeEvent.contentOffset.y)}
      // A browser tells neither the end of a drag nor of a fling, only that the wheel still turns.
      onScroll={IN_BROWSER ? restSoon : undefined}
      scrollEventThrottle={16}
    >
      <OffTheGround>
        {values.map((each, row) => (
          <Touch
            key={each}
            selected={row === index}
            style={styles.row}
            onPress={() => {
              clearTimeout(settling.current);
              shown.current = row;
              turnTo(row, scroll.current);
              if (each !== value) onChange(each);
            }}
          >
            <Text
              maxFontSizeMultiplier={1.4}
              style={[
                row === index ? type.title : type.body,
                styles.number,
                { color: row === index ? palette.foreground : palette.mutedForeground },
              ]}
            >
              {String(each).padStart(2, '0')}
            </Text>
          </Touch>
        ))}
      </OffTheGround>
    </ScrollView>
  );
}
