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
  const write = useSetCatalogueItemActive(kind, record.id);
  const change = useSubmit(write, {
    label: t(isActive ? 'products.deactivate' : 'products.reactivate'),
    leave: goBack,
    done: (_answer, active) => ({
      title: t(active ? 'mobile.catalogue.reactivated' : 'mobile.catalogue.deactivated'),
    }),
  });
  // Without an answer it may have been done all the same.
  const problem = write.variables === isActive ? null : change.problem;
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
      <ErrorText palette={palette} message={problem && describeError(problem)} />
    </PageActions>
  );
}
