import { useT } from '@/data/translation';
import { visitIntervalKey } from '@/rules';
import { DetailRow, formatPercent, type Palette } from '@/ui';
import type { MaintenancePlan } from '../maintenance-plans';

interface PlanTermsProps {
  palette: Palette;
  terms: Pick<MaintenancePlan, 'visitIntervalMonths' | 'termMonths' | 'discountPercent'>;
}

/** What a plan and an agreement promise alike. */
export function PlanTerms({ palette, terms }: PlanTermsProps) {
  const t = useT();
  const { visitIntervalMonths: months, termMonths, discountPercent } = terms;
  return (
    <>
      <DetailRow
        palette={palette}
        label={t('maintenancePlans.visitsLabel')}
        value={t(`maintenancePlans.visitInterval.${visitIntervalKey(months)}`, { months })}
      />
      <DetailRow
        palette={palette}
        label={t('maintenancePlans.termLabel')}
        value={t('mobile.act.monthsCount', { count: termMonths })}
      />
      {discountPercent > 0 && (
        <DetailRow
          numeric
          palette={palette}
          label={t('maintenancePlans.discountLabel')}
          value={formatPercent(discountPercent)}
        />
      )}
    </>
  );
}
