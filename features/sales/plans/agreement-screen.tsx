import { Text } from 'react-native';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import {
  Badge,
  Card,
  CardTitle,
  DetailRow,
  formatDate,
  type Palette,
  RecordHeader,
  RecordPage,
  RecordScreen,
  type,
  usePalette,
} from '@/ui';
import { usePlanPrice } from '../maintenance-plans';
import { AgreementActions, useAgreementActions } from './agreement-actions';
import { AgreementHistory } from './agreement-history';
import { agreementStatus } from './agreement-status';
import { type Agreement, type AgreementEvent, useAgreement, useAgreementEvents } from './agreements';
import { PlanTerms } from './plan-terms';

/** One customer's agreement: what it costs, what happens next, and how it ends. */
export function AgreementScreen() {
  const t = useT();
  return (
    <RecordScreen
      title={t('maintenancePlans.agreement.planLabel')}
      permission="customers:read"
      refusal={t('mobile.agreement.noPermission')}
      page={StoredAgreement}
    />
  );
}

function StoredAgreement({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  const agreement = useAgreement(id);
  const title = agreement.data?.planName;
  return (
    <>
      {title && <RecordHeader title={title} />}
      <RecordPage
        palette={palette}
        read={agreement}
        couldNotLoad={t('mobile.plan.loadError')}
        missing={{ body: t('mobile.agreement.gone') }}
      >
        {(record) => <AgreementPage palette={palette} agreement={record} />}
      </RecordPage>
    </>
  );
}

interface AgreementProps {
  palette: Palette;
  agreement: Agreement;
}

function AgreementPage({ palette, agreement }: AgreementProps) {
  const canWrite = useMay('customers:write');
  const events = useAgreementEvents(agreement.id);
  // They outlive their card, which goes as soon as the agreement has ended.
  const actions = useAgreementActions(agreement);
  const { status } = agreement;
  const isOpen = status === 'active' || status === 'pending';
  return (
    <>
      <Headline palette={palette} agreement={agreement} />
      {status === 'pending' && <NotStarted palette={palette} />}
      {status === 'active' && <WhatNext palette={palette} agreement={agreement} events={events.data} />}
      {!isOpen && <HowItEnded palette={palette} agreement={agreement} />}
      <Terms palette={palette} agreement={agreement} />
      <AgreementHistory palette={palette} events={events} />
      {canWrite && isOpen && <AgreementActions palette={palette} agreement={agreement} {...actions} />}
    </>
  );
}

function Headline({ palette, agreement }: AgreementProps) {
  const t = useT();
  const priceOf = usePlanPrice();
  const { label, tone } = agreementStatus(agreement.status);
  const customer = agreement.customerName ?? t('common.lookup.kinds.customer');
  return (
    <Card palette={palette}>
      <CardTitle palette={palette} title={agreement.planName} detail={`${customer} · ${priceOf(agreement)}`}>
        <Badge wide palette={palette} label={t(label)} tone={tone} />
      </CardTitle>
    </Card>
  );
}

function NotStarted({ palette }: { palette: Palette }) {
  const t = useT();
  return (
    <Card palette={palette} title={t('mobile.agreement.notStartedYet')}>
      <Text style={[type.body, { color: palette.foreground }]}>{t('mobile.agreement.pendingHint')}</Text>
    </Card>
  );
}

const dayText = (day: string | null) => formatDate(day, { year: 'always', fallback: '—' });

interface WhatNextProps extends AgreementProps {
  events: AgreementEvent[] | undefined;
}

function WhatNext({ palette, agreement, events }: WhatNextProps) {
  const t = useT();
  const { nextVisitOn, nextInvoiceOn, renewsOn, autoRenew } = agreement;
  const isBooked = events?.some(
    ({ type: step, dueOn }) => step === 'visit_scheduled' && dueOn === nextVisitOn,
  );
  return (
    <Card palette={palette} title={t('mobile.agreement.whatNext')}>
      <DetailRow
        palette={palette}
        label={t('maintenancePlans.agreement.nextVisitLabel')}
        value={dayText(nextVisitOn)}
      />
      {nextVisitOn && isBooked === false && (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {t('mobile.agreement.notScheduled')}
        </Text>
      )}
      <DetailRow
        palette={palette}
        label={t('maintenancePlans.agreement.nextInvoiceLabel')}
        value={dayText(nextInvoiceOn)}
      />
      <DetailRow
        palette={palette}
        label={t(`maintenancePlans.agreement.${autoRenew ? 'renewsLabel' : 'endsLabel'}`)}
        value={dayText(renewsOn)}
      />
    </Card>
  );
}

function HowItEnded({ palette, agreement }: AgreementProps) {
  const t = useT();
  const { startedOn, renewsOn, cancellationReason } = agreement;
  return (
    <Card palette={palette} title={t('mobile.agreement.howItEnded')}>
      <Text style={[type.body, { color: palette.foreground }]}>
        {t('maintenancePlans.agreement.ranFrom', { from: dayText(startedOn), to: dayText(renewsOn) })}
      </Text>
      {cancellationReason && (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>{cancellationReason}</Text>
      )}
    </Card>
  );
}

function Terms({ palette, agreement }: AgreementProps) {
  const t = useT();
  const { status, startedOn, visitSummary } = agreement;
  return (
    <Card palette={palette} title={t('mobile.agreement.theTerms')}>
      <PlanTerms palette={palette} terms={agreement} />
      {status !== 'pending' && (
        <DetailRow palette={palette} label={t('mobile.agreement.started')} value={dayText(startedOn)} />
      )}
      {visitSummary !== '' && (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>{visitSummary}</Text>
      )}
    </Card>
  );
}
