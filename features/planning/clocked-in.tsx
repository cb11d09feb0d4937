import { usePathname, useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { StatusBar, StyleSheet, Text, View } from 'react-native';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { useEdgeInsets } from '@/platform/safe-area';
import { Badge, column, Icon, type Palette, readableTextOn, spacing, Touch, type, usePalette } from '@/ui';
import { useClockReminder } from './clock-reminder';
import { formatElapsedShort, useNow } from './elapsed';
import { ENTRY_LOOKS } from './entry-looks';
import { type OpenTimeEntry, useClockAfterRestart, useOpenTimeEntry } from './time-clock';
import { isTracking } from './tracking';

/** The height of the bar below the status bar. */
export const CLOCK_BAR_HEIGHT = 30;

const REFRESH = 30_000;

/** What the signed-in member's time runs on; null when they are not on the clock. */
export function useClockedIn(): OpenTimeEntry | null {
  const { membership } = useSession();
  const { data: entry } = useOpenTimeEntry();
  return (membership && entry) ?? null;
}

/** Marks the job that the member's time runs on. */
export function ClockedInTag({ jobId, palette }: { jobId: string; palette: Palette }) {
  const t = useT();
  const entry = useClockedIn();
  if (entry?.jobId !== jobId) return null;
  const { status, tone } = ENTRY_LOOKS[entry.entryType];
  return <Badge palette={palette} label={t(status)} tone={tone} />;
}

/** The bar over every screen that says that the member's time runs. */
export function ClockedInBanner() {
  const entry = useClockedIn();
  useClockAfterRestart();
  useClockReminder(entry);
  return entry && <ClockBar key={entry.id} entry={entry} />;
}

function useIsSharing(): boolean {
  const [sharing, setSharing] = useState(false);
  useEffect(() => {
    let shown = true;
    const ask = async () => {
      const answer = await isTracking();
      if (shown) setSharing(answer);
    };
    void ask();
    const timer = setInterval(ask, REFRESH);
    return () => {
      shown = false;
      clearInterval(timer);
    };
  }, []);
  return sharing;
}

function ClockBar({ entry }: { entry: OpenTimeEntry }) {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  const pathname = usePathname();
  const { top } = useEdgeInsets();
  const now = useNow(REFRESH);
  const sharing = useIsSharing();

  const look = ENTRY_LOOKS[entry.entryType];
  const status = t(look.status);
  const elapsed = formatElapsedShort(entry.clockIn, now);
  const number = entry.jobNumber !== null && `#${entry.jobNumber}`;
  const jobText = entry.jobTitle && [number, entry.jobTitle].filter(Boolean).join(' ');

  const onBreak = entry.entryType === 'break';
  const fill = onBreak ? palette.warning : palette.primary;
  const color = onBreak ? palette.warningForeground : palette.primaryForeground;
  const frame = [styles.bar, { paddingTop: top, backgroundColor: fill }];

  const content = (
    <View style={styles.row}>
      {/* The phone's own clock and signal stand on the bar's colour now. */}
      <StatusBar
        barStyle={readableTextOn(fill) === readableTextOn('#ffffff') ? 'dark-content' : 'light-content'}
      />
      <Icon name={look.icon} size={15} color={color} />
      <Text numberOfLines={1} maxFontSizeMultiplier={1.2} style={[styles.text, styles.what, { color }]}>
        <Text style={styles.strong}>{status}</Text>
        {jobText && ` · ${jobText}`}
      </Text>
      {sharing && (
        <View role="img" aria-label={t('mobile.job.sharingLocation')}>
          <Icon name="location" size={13} color={color} />
        </View>
      )}
      <Text maxFontSizeMultiplier={1.2} style={[styles.text, styles.strong, { color }]}>
        {elapsed}
      </Text>
    </View>
  );

  if (!entry.jobId) return <View style={frame}>{content}</View>;
  const page = `/job/${entry.jobId}` as const;
  return (
    <Touch
      aria-label={
        jobText
          ? t('mobile.clockedBanner.a11yOnJob', { status, job: jobText, elapsed })
          : t('mobile.clockedBanner.a11y', { status, elapsed })
      }
      onPress={() => pathname !== page && router.push(page)}
      style={({ pressed }) => [frame, pressed && { opacity: 0.85 }]}
    >
      {content}
    </Touch>
  );
}

const styles = StyleSheet.create({
  bar: { position: 'absolute', zIndex: 1, top: 0, left: 0, right: 0 },
  row: {
    ...column,
    height: CLOCK_BAR_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingHorizontal: spacing.lg,
  },
  text: { ...type.caption, fontVariant: ['tabular-nums'] },
  strong: { fontWeight: '700' },
  what: { flex: 1 },
});
