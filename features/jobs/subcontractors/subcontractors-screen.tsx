import { Text } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { useContactLinks } from '@/features/sales/contact-links';
import { subcontractCostCents, toCents } from '@/rules';
import {
  Button,
  Card,
  confirmDestructive,
  describeError,
  ErrorText,
  formatCurrency,
  type Palette,
  ReadSection,
  RecordScreen,
  Screen,
  type,
  useFieldReveal,
  usePalette,
} from '@/ui';
import { ButtonPair } from '../button-pair';
import { Amount, PricedEntry } from '../priced-entry';
import { BookSubcontractor } from './book-subcontractor';
import { InsuranceBadge } from './insurance-badge';
import {
  companyAndTrade,
  type JobSubcontractor,
  useJobSubcontractors,
  useRemoveJobSubcontractor,
} from './subcontractors';

/** Who else works on the job, and what they cost. */
export function JobSubcontractorsScreen() {
  const t = useT();
  return (
    <RecordScreen
      title={t('nav.subcontractors')}
      permission="team:manage"
      refusal={t('mobile.jobSubs.noPermission')}
      page={Subcontractors}
    />
  );
}

function Subcontractors({ id }: { id: string }) {
  const palette = usePalette();
  const currency = useCurrency();
  const scrolling = useFieldReveal();
  return (
    <Screen palette={palette} scroll {...scrolling}>
      <Bookings palette={palette} jobId={id} currency={currency} />
      <BookSubcontractor palette={palette} jobId={id} currency={currency} />
    </Screen>
  );
}

interface BookingsProps {
  palette: Palette;
  jobId: string;
  currency: string;
}

function Bookings({ palette, jobId, currency }: BookingsProps) {
  const t = useT();
  const bookings = useJobSubcontractors(jobId);
  const removal = useRemoveJobSubcontractor(jobId);
  const total = subcontractCostCents(bookings.data ?? []);
  const remove = ({ id }: JobSubcontractor) =>
    confirmDestructive({
      title: t('mobile.jobSubs.removeTitle'),
      message: t('mobile.jobSubs.removeBody'),
      cancelLabel: t('mobile.common.keep'),
      confirmLabel: t('common.remove'),
      onConfirm: () => removal.mutate(id),
    });
  return (
    <Card
      palette={palette}
      title={t('subcontractors.onJob.title')}
      action={total > 0 && <Amount palette={palette} text={formatCurrency(total, currency)} />}
    >
      <ReadSection palette={palette} read={bookings}>
        {(list) =>
          list.length > 0 ? (
            list.map((booking, place) => (
              <BookedRow
                key={booking.id}
                palette={palette}
                booking={booking}
                cost={formatCurrency(toCents(booking.agreedCost), currency)}
                isFirst={place === 0}
                leaving={removal.isPending && removal.variables === booking.id}
                onRemove={() => remove(booking)}
              />
            ))
          ) : (
            <Text style={[type.body, { color: palette.mutedForeground }]}>
              {t('subcontractors.onJob.empty')}
            </Text>
          )
        }
      </ReadSection>
      <ErrorText palette={palette} message={removal.error && describeError(removal.error)} />
    </Card>
  );
}

interface BookedRowProps {
  palette: Palette;
  booking: JobSubcontractor;
  cost: string;
  isFirst: boolean;
  /** It is being removed. */
  leaving: boolean;
  onRemove: () => void;
}

function BookedRow({ palette, booking, cost, isFirst, leaving, onRemove }: BookedRowProps) {
  const t = useT();
  const { call } = useContactLinks();
  const { subcontractor: person, notes } = booking;
  return (
    <PricedEntry
      palette={palette}
      name={person?.name ?? t('team.unknownMember')}
      detail={(person && companyAndTrade(person)) || t('subcontractors.onJob.choose')}
      amount={cost}
      isFirst={isFirst}
      leaving={leaving}
    >
      <InsuranceBadge palette={palette} expiresOn={person?.insuranceExpiresOn ?? null} />
      {notes && <Text style={[type.body, { color: palette.foreground }]}>{notes}</Text>}
      <ButtonPair>
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={t('dashboard.call')}
          disabled={!person?.phone}
          style={{ flex: 1 }}
          onPress={() => person?.phone && void call(person.phone)}
        />
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={t('common.remove')}
          busy={leaving}
          style={{ flex: 1 }}
          onPress={onRemove}
        />
      </ButtonPair>
    </PricedEntry>
  );
}
