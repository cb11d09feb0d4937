import type { UseQueryResult } from '@tanstack/react-query';
import { useRouter } from 'expo-router';
import { Text } from 'react-native';
import { isAppRoute } from '@/data/app-route';
import { isOffline } from '@/data/outbox';
import { readProblem } from '@/data/reading/read-problem';
import { useT } from '@/data/translation';
import { type Palette, PinMap, ReadSection, type } from '@/ui';
import type { DispatchMap } from './board';

const HEIGHT = 260;

interface DayMapProps {
  palette: Palette;
  read: UseQueryResult<DispatchMap>;
  /** Tells while a finger moves the map. */
  onInteracting: (active: boolean) => void;
}

/** Where today's work is, and who is near it. */
export function DayMap({ palette, read, onInteracting }: DayMapProps) {
  const t = useT();
  const router = useRouter();
  const quiet = [type.caption, { color: palette.mutedForeground }];
  if (!read.data && isOffline(readProblem(read))) {
    return <Text style={quiet}>{t('mobile.dispatch.mapEmpty')}</Text>;
  }

  const caption = ({ jobs, people, canSeePeople }: DispatchMap) => {
    if (!canSeePeople) return t('mobile.dispatch.mapCaptionJobsOnly', { jobs: jobs.length });
    if (people.length === 0) return t('mobile.dispatch.mapNobodyOut', { jobs: jobs.length });
    return t('mobile.dispatch.mapCaption', { jobs: jobs.length, people: people.length });
  };
  return (
    <ReadSection palette={palette} read={read}>
      {(map) => (
        <>
          <PinMap
            palette={palette}
            height={HEIGHT}
            pins={map.jobs}
            people={map.people}
            sites={map.sites}
            onPressPin={({ route }) => isAppRoute(route) && router.navigate(route)}
            onInteracting={onInteracting}
          />
          <Text style={quiet}>{caption(map)}</Text>
        </>
      )}
    </ReadSection>
  );
}
