import { useT } from '@/data/translation';
import { Card, type Edits, Field, type Palette } from '@/ui';

interface WorkCardProps {
  palette: Palette;
  form: Edits<{ title: string; details: string }>;
}

/** Asks what is to be done. */
export function WorkCard({ palette, form }: WorkCardProps) {
  const t = useT();
  return (
    <Card palette={palette} title={t('jobs.addDialog.sections.work')}>
      <Field
        {...form.text('title')}
        palette={palette}
        label={t('mobile.jobEdit.whatNeedsDoing')}
        placeholder={t('mobile.catalogue.fields.serviceNamePlaceholder')}
        autoCapitalize="sentences"
      />
      <Field
        {...form.text('details')}
        palette={palette}
        label={t('mobile.customer.details')}
        placeholder={t('mobile.jobEdit.notesPlaceholder')}
        multiline
        numberOfLines={4}
      />
    </Card>
  );
}
