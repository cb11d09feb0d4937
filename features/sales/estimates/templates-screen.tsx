import { useRouter } from 'expo-router';
import { Text } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { estimateTotals, toCents } from '@/rules';
import {
  Card,
  EmptyState,
  Fab,
  formatCurrency,
  ListRow,
  type Palette,
  PermittedScreen,
  ReadPage,
  RefreshControl,
  Screen,
  spacing,
  type,
  usePalette,
  usePullToRefresh,
} from '@/ui';
import { type EstimateTemplate, useEstimateTemplates } from './templates';

export function EstimateTemplatesScreen() {
  const t = useT();
  return (
    <PermittedScreen
      title={t('mobile.more.quoteTemplates')}
      permission="estimates:write"
      refusal={t('mobile.quoteTemplate.noPermission')}
    >
      <Templates />
    </PermittedScreen>
  );
}

function Templates() {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  const templates = useEstimateTemplates();
  const pull = usePullToRefresh(templates);
  return (
    <>
      <ReadPage palette={palette} read={templates} couldNotLoad={t('mobile.dashboard.couldNotLoad')}>
        {(list) => (
          <Screen
            fab
            scroll
            centred={list.length === 0}
            palette={palette}
            refreshControl={<RefreshControl palette={palette} {...pull} />}
          >
            {list.length === 0 ? (
              <EmptyState
                palette={palette}
                title={t('estimateTemplates.emptyState.none')}
                body={t('mobile.templateList.emptyHint')}
              />
            ) : (
              <TemplateList palette={palette} templates={list} />
            )}
          </Screen>
        )}
      </ReadPage>
      <Fab
        palette={palette}
        label={t('mobile.templateList.add')}
        onPress={() => router.navigate('/estimate-templates/new')}
      />
    </>
  );
}

function TemplateList({ palette, templates }: { palette: Palette; templates: EstimateTemplate[] }) {
  const t = useT();
  return (
    <>
      <Card rows palette={palette}>
        {templates.map((template, index) => (
          <TemplateRow
            key={template.id}
            palette={palette}
            template={template}
            last={index === templates.length - 1}
          />
        ))}
      </Card>
      <Text style={[type.caption, { paddingHorizontal: spacing.lg, color: palette.mutedForeground }]}>
        {t('mobile.templateList.hint')}
      </Text>
    </>
  );
}

interface TemplateRowProps {
  palette: Palette;
  template: EstimateTemplate;
  last: boolean;
}

function TemplateRow({ palette, template, last }: TemplateRowProps) {
  const t = useT();
  const router = useRouter();
  const currency = useCurrency();
  const { id, name, lineItems, discount, taxRate } = template;
  const count = lineItems.length;
  const lines = count === 1 ? t('mobile.templateList.lineOne') : t('mobile.templateList.lineMany', { count });
  return (
    <ListRow
      palette={palette}
      title={name}
      subtitle={
        discount > 0
          ? t('mobile.templateList.linesWithDiscount', {
              lines,
              discount: formatCurrency(toCents(discount), currency),
            })
          : lines
      }
      meta={formatCurrency(estimateTotals(lineItems, discount, taxRate).totalCents, currency)}
      last={last}
      onPress={() => router.navigate(`/estimate/new?templateId=${encodeURIComponent(id)}`)}
      onLongPress={() => router.navigate(`/estimate-templates/${id}`)}
    />
  );
}
