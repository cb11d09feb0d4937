import { useState } from 'react';
import { Text, View } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { type Read, readProblem } from '@/data/read-problem';
import { useT } from '@/data/translation';
import { formatMinutes } from '@/features/planning/elapsed';
import { toCents } from '@/rules';
import {
  Card,
  formatCurrency,
  type Palette,
  ReadSection,
  StillReading,
  SubmitFooter,
  TickRow,
  type,
  useSubmit,
} from '@/ui';
import { billableMinutes, type JobTimeEntry } from './job-time';
import { useBillTrackedTime, useHourlyServices } from './job-time-writes';

interface BillTimeProps {
  palette: Palette;
  jobId: string;
  entries: Read<JobTimeEntry[]>;
}

/** Turns the work that nobody has billed yet into labour. */
export function BillTime({ palette, jobId, entries }: BillTimeProps) {
  const t = useT();
  // The list below tells why there are none.
  if (!entries.data && readProblem(entries)) return null;
  const minutes = billableMinutes(entries.data ?? []);
  return (
    <Card
      palette={palette}
      title={t('jobs.timeTracking.billHeading')}
      action={
        minutes > 0 && (
          <Text style={[type.label, { color: palette.foreground }]}>{formatMinutes(minutes)}</Text>
        )
      }
    >
      <StillReading palette={palette} read={entries} />
      {entries.data && minutes === 0 && (
        <Text style={[type.body, { color: palette.mutedForeground }]}>
          {t('mobile.jobTime.nothingToBill')}
        </Text>
      )}
      {minutes > 0 && <Rates palette={palette} jobId={jobId} />}
    </Card>
  );
}

function Rates({ palette, jobId }: { palette: Palette; jobId: string }) {
  const t = useT();
  const currency = useCurrency();
  const services = useHourlyServices();
  const [chosenId, choose] = useState<string | null>(null);
  const chosen = services.data?.find(({ id }) => id === chosenId);
  const bill = useSubmit(useBillTrackedTime(jobId), {
    label: t(chosen ? 'jobs.timeTracking.billAction' : 'mobile.jobTime.chooseRate'),
    done({ hours }) {
      choose(null);
      return {
        title: t('jobs.timeTracking.billed'),
        description: t('mobile.duration.hours', { count: hours }),
        variant: 'success',
      };
    },
  });
  return (
    <ReadSection palette={palette} read={services}>
      {(rates) =>
        rates.length > 0 ? (
          <>
            <Text style={[type.caption, { color: palette.mutedForeground }]}>
              {t('mobile.jobTime.whichRate')}
            </Text>
            <View role="radiogroup" aria-label={t('mobile.jobTime.whichRate')}>
              {rates.map(({ id, name, price }) => (
                <TickRow
                  key={id}
                  role="radio"
                  palette={palette}
                  label={name}
                  detail={t('mobile.subcontractor.perHour', {
                    amount: formatCurrency(toCents(price), currency),
                  })}
                  ticked={id === chosenId}
                  onPress={() => choose(id)}
                />
              ))}
            </View>
            <SubmitFooter palette={palette} submit={bill} input={chosen?.id ?? null} />
          </>
        ) : (
          <Text style={[type.body, { color: palette.mutedForeground }]}>
            {t('jobs.timeTracking.billNoRates')}
          </Text>
        )
      }
    </ReadSection>
  );
}
