import { useT } from '@/data/translation';
import {
  Button,
  confirmDestructive,
  describeError,
  ErrorText,
  PageActions,
  type Palette,
  useSubmit,
  useWayBack,
} from '@/ui';
import { type CatalogueRecord, useSetCatalogueItemActive } from './catalogue-item';
import { CATALOGUE_SHAPES, type CatalogueKind } from './kinds';

interface RetireCardProps {
  palette: Palette;
  kind: CatalogueKind;
  record: CatalogueRecord;
}

/** The way out of the catalogue, and for some kinds the way back. */
export function RetireCard({ palette, kind, record }: RetireCardProps) {
  const t = useT();
  const isActive = record.is_active !== false;
  const goBack = useWayBack(`/catalogue/${kind}`);
  const change = useSubmit(useSetCatalogueItemActive(kind, record.id), {
    label: t(isActive ? 'products.deactivate' : 'products.reactivate'),
    leave: goBack,
    done: (_answer, active) => ({
      title: t(active ? 'mobile.catalogue.reactivated' : 'mobile.catalogue.deactivated'),
    }),
  });
  if (!isActive && !CATALOGUE_SHAPES[kind].canReactivate) return null;
  return (
    <PageActions>
      <Button
        palette={palette}
        variant={isActive ? 'danger' : 'quiet'}
        label={change.label}
        busy={change.busy}
        onPress={() =>
          confirmDestructive({
            title: t(`mobile.catalogue.${kind}.${isActive ? 'deactivate' : 'reactivate'}`),
            message: t(isActive ? 'mobile.catalogue.deactivateBody' : 'mobile.catalogue.reactivateBody'),
            cancelLabel: t('common.cancel'),
            confirmLabel: change.label,
            onConfirm: () => change.send(!isActive),
          })
        }
      />
      <ErrorText palette={palette} message={change.problem && describeError(change.problem)} />
    </PageActions>
  );
}
