import { useState } from 'react';
import { Text, View } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { type Read, readProblem } from '@/data/reading/read-problem';
import { useT } from '@/data/translation';
import { formatMinutes } from '@/features/planning/elapsed';
import { toCents } from '@/rules';
import {
  Card,
  formatCurrency,
  type Palette,
  ReadSection,
  StillReading,
  type Submit,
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
  const [chosenId, choose] = useState<string | null>(null);
  // Here, since the last try is looked for also when it has left nothing to bill.
  const bill = useSubmit(useBillTrackedTime(jobId), {
    label: t(chosenId ? 'jobs.timeTracking.billAction' : 'mobile.jobTime.chooseRate'),
    done({ hours }) {
      choose(null);
      return {
        title: t('jobs.timeTracking.billed'),
        description: t('mobile.duration.hours', { count: hours }),
        variant: 'success',
      };
    },
  });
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
      {minutes > 0 && <Rates palette={palette} chosenId={chosenId} choose={choose} bill={bill} />}
    </Card>
  );
}

interface RatesProps {
  palette: Palette;
  chosenId: string | null;
  choose: (id: string) => void;
  bill: Submit<string>;
}

function Rates({ palette, chosenId, choose, bill }: RatesProps) {
  const t = useT();
  const currency = useCurrency();
  const services = useHourlyServices();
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
            <SubmitFooter
              palette={palette}
              submit={bill}
              input={rates.some(({ id }) => id === chosenId) ? chosenId : null}
            />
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
