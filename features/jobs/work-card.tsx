import { useT } from '@/data/translation';
import { Card, Field, type Palette } from '@/ui';

interface WorkCardProps {
  palette: Palette;
  title: string;
  onTitleChange: (title: string) => void;
  details: string;
  onDetailsChange: (details: string) => void;
}

/** Asks what is to be done. */
export function WorkCard({ palette, title, onTitleChange, details, onDetailsChange }: WorkCardProps) {
  const t = useT();
  return (
    <Card palette={palette} title={t('jobs.addDialog.sections.work')}>
      <Field
        palette={palette}
        label={t('mobile.jobEdit.whatNeedsDoing')}
        placeholder={t('mobile.catalogue.fields.serviceNamePlaceholder')}
        autoCapitalize="sentences"
        value={title}
        onChangeText={onTitleChange}
      />
      <Field
        palette={palette}
        label={t('mobile.customer.details')}
        placeholder={t('mobile.jobEdit.notesPlaceholder')}
        multiline
        numberOfLines={4}
        value={details}
        onChangeText={onDetailsChange}
      />
    </Card>
  );
}
