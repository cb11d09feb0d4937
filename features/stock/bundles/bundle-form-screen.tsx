import { useT } from '@/data/translation';
import { useMaintenancePlans } from '@/features/sales/maintenance-plans';
import {
  Card,
  type EditFormProps,
  EditPage,
  Field,
  FormScreen,
  SubmitFooter,
  useEdits,
  useSubmit,
  useWayBack,
} from '@/ui';
import { bundleFields, bundleInput, missingOf } from './bundle-form';
import { type Bundle, bundleRecord, useCreateBundle, useUpdateBundle } from './bundles';
import { Components } from './components';
import { PlanCard } from './plan-card';

export function BundleFormScreen() {
  const t = useT();
  return (
    <EditPage
      title={t('mobile.bundle.editTitle')}
      newTitle={t('bundles.newBundle')}
      permission="bundles:write"
      refusal={t('mobile.bundle.noPermission')}
      record={bundleRecord}
      couldNotLoad={t('mobile.plan.loadError')}
      missing={{ body: t('mobile.gone.bundle') }}
      form={BundleForm}
    />
  );
}

function BundleForm({ palette, record: bundle }: EditFormProps<Bundle | null>) {
  const t = useT();
  const goBack = useWayBack('/bundles');
  const plans = useMaintenancePlans();
  const create = useCreateBundle();
  const update = useUpdateBundle(bundle?.id ?? '');
  const save = useSubmit(bundle ? update : create, {
    label: t(bundle ? 'common.save' : 'mobile.bundle.addButton'),
    leave: goBack,
    done: () => ({ title: t(bundle ? 'mobile.bundle.saved' : 'mobile.bundle.added'), variant: 'success' }),
  });
  const form = useEdits(bundleFields(bundle), save);
  return (
    <FormScreen
      palette={palette}
      footer={
        <SubmitFooter
          palette={palette}
          submit={save}
          input={bundleInput(form.fields, bundle, plans.data)}
          missing={missingOf(form.fields)}
        />
      }
    >
      <Card palette={palette}>
        <Field
          {...form.text('name')}
          palette={palette}
          label={t('common.name')}
          placeholder={t('mobile.bundle.namePlaceholder')}
          autoFocus={!bundle}
          autoComplete="off"
        />
        <Field
          {...form.text('description')}
          palette={palette}
          label={t('mobile.bundle.descriptionLabel')}
          placeholder={t('mobile.bundle.descriptionPlaceholder')}
          hint={t('mobile.bundle.descriptionHint')}
          multiline
        />
      </Card>
      <Components
        palette={palette}
        components={form.fields.components}
        onChange={(components) => form.edit({ components })}
      />
      <PlanCard palette={palette} form={form} plans={plans} />
    </FormScreen>
  );
}
