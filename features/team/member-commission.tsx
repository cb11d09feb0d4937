import { useState } from 'react';
import { Text } from 'react-native';
import { useT } from '@/data/translation';
import type { MessageKey } from '@/i18n';
import { COMMISSION_BASES, type CommissionBasis, isCommissionBasis, readShare } from '@/rules';
import {
  Button,
  Card,
  DetailRow,
  Field,
  formatPercent,
  type Palette,
  ReadSection,
  Segmented,
  SubmitFooter,
  type,
  useSubmit,
  withDecimalMark,
} from '@/ui';
import {
  type CommissionRule,
  useClearCommissionRule,
  useCommissionRule,
  useSaveCommissionRule,
} from './commission';

const BASES = {
  collected: { label: 'mobile.member.basisCollected', help: 'reports.commission.basisHelp.collected' },
  invoiced: { label: 'mobile.member.basisInvoiced', help: 'reports.commission.basisHelp.invoiced' },
  job_profit: { label: 'mobile.member.basisProfit', help: 'reports.commission.basisHelp.job_profit' },
} satisfies Record<CommissionBasis, { label: MessageKey; help: MessageKey }>;

interface MemberCommissionProps {
  palette: Palette;
  memberId: string;
  /** Members see their own rule, managers set it. */
  canEdit: boolean;
}

/** What share of their jobs' value the member is paid. */
export function MemberCommission({ palette, memberId, canEdit }: MemberCommissionProps) {
  const t = useT();
  return (
    <Card palette={palette} title={t('nav.commission')}>
      <ReadSection palette={palette} read={useCommissionRule(memberId)}>
        {(rule) =>
          canEdit ? (
            <EditableRule palette={palette} memberId={memberId} rule={rule} />
          ) : (
            <RuleLine palette={palette} rule={rule} none={t('mobile.member.commissionNoneSelf')} />
          )
        }
      </ReadSection>
    </Card>
  );
}

interface RuleLineProps {
  palette: Palette;
  rule: CommissionRule | null;
  none: string;
}

function RuleLine({ palette, rule, none }: RuleLineProps) {
  const t = useT();
  if (!rule) return <Text style={[type.body, { color: palette.mutedForeground }]}>{none}</Text>;
  const { basis, percent } = rule;
  const label = isCommissionBasis(basis) ? t(BASES[basis].label) : basis;
  return <DetailRow numeric palette={palette} label={label} value={formatPercent(percent)} />;
}

interface EditableRuleProps {
  palette: Palette;
  memberId: string;
  rule: CommissionRule | null;
}

function EditableRule({ palette, memberId, rule }: EditableRuleProps) {
  const t = useT();
  const [isOpen, setOpen] = useState(false);
  const stop = useSubmit(useClearCommissionRule(memberId), {
    label: t('mobile.member.stopPaying'),
    done: () => ({ title: t('mobile.member.commissionStopped'), variant: 'success' }),
    couldNot: t('mobile.member.stopPaying'),
  });
  if (isOpen) {
    return <RuleForm palette={palette} memberId={memberId} rule={rule} onClose={() => setOpen(false)} />;
  }
  return (
    <>
      <RuleLine palette={palette} rule={rule} none={t('mobile.member.commissionNoneOther')} />
      <Button
        variant="quiet"
        palette={palette}
        label={t(rule ? 'mobile.member.changeRule' : 'mobile.member.setARule')}
        onPress={() => setOpen(true)}
      />
      {rule && (
        <Button
          variant="quiet"
          palette={palette}
          label={stop.label}
          busy={stop.busy}
          onPress={() => stop.send()}
        />
      )}
    </>
  );
}

function RuleForm({ palette, memberId, rule, onClose }: EditableRuleProps & { onClose: () => void }) {
  const t = useT();
  const [typed, setTyped] = useState(rule ? String(rule.percent) : '');
  const [basis, setBasis] = useState<CommissionBasis>(
    isCommissionBasis(rule?.basis) ? rule.basis : 'collected',
  );
  const percent = readShare(typed);
  const save = useSubmit(useSaveCommissionRule(memberId), {
    label: t('accounting.pay.save'),
    done: () => ({ title: t('mobile.member.commissionSaved'), variant: 'success' }),
    leave: onClose,
  });
  return (
    <>
      <Field
        palette={palette}
        label={t('team.commission.percent')}
        placeholder="10"
        hint={t('mobile.member.percentHint')}
        error={percent === null ? t('mobile.member.percentError') : null}
        keyboardType="decimal-pad"
        autoFocus
        value={withDecimalMark(typed)}
        onChangeText={setTyped}
      />
      <Segmented
        palette={palette}
        label={t('team.commission.basis')}
        value={basis}
        options={COMMISSION_BASES.map((value) => ({ value, label: t(BASES[value].label) }))}
        onChange={setBasis}
      />
      <Text style={[type.caption, { color: palette.mutedForeground }]}>{t(BASES[basis].help)}</Text>
      <SubmitFooter
        palette={palette}
        submit={save}
        input={percent === null ? null : { percent, basis }}
        onCancel={onClose}
      />
    </>
  );
}
