import { useState } from 'react';
import { View } from 'react-native';
import type { Read } from '@/data/reading/read-problem';
import type { Draft } from '@/data/sending/use-draft';
import { useT } from '@/data/translation';
import {
  describeError,
  ErrorText,
  FormButtons,
  type Palette,
  ReadSection,
  Segmented,
  Select,
  spacing,
} from '@/ui';
import type { ListKind, WrittenList } from './draft-rows';
import { NewList } from './new-list';
import type { SafetyFormField } from './questions';

export interface TemplateOption {
  id: string;
  name: string;
  /** How many questions it has. */
  count: number;
}

interface AttachFormProps {
  palette: Palette;
  kind: ListKind;
  draft: Draft<WrittenList>;
  templates: Read<TemplateOption[]>;
  busy: boolean;
  /** Why the last one could not be added. */
  error: Error | null;
  onAttach: (template: TemplateOption) => void;
  onCreate: (name: string, questions: SafetyFormField[]) => void;
  onCancel: () => void;
}

/** Puts one of the business's lists on the job, or a new one that is written here. */
export function AttachForm({ templates, onAttach, onCreate, ...form }: AttachFormProps) {
  const { palette, error } = form;
  const t = useT();
  const { name, rows } = form.draft.value;
  const isBegun = name !== '' || rows.length > 0;
  const [mode, setMode] = useState<'existing' | 'new'>(
    templates.data?.length && !isBegun ? 'existing' : 'new',
  );
  return (
    <View style={{ gap: spacing.lg }}>
      <ReadSection palette={palette} read={templates}>
        {(options) => (
          <>
            {options.length > 0 && (
              <Segmented
                palette={palette}
                value={mode}
                options={[
                  { value: 'existing', label: t('mobile.attach.useExisting') },
                  { value: 'new', label: t('mobile.attach.writeNew') },
                ]}
                onChange={setMode}
              />
            )}
            {mode === 'existing' && <ExistingList {...form} options={options} onAttach={onAttach} />}
          </>
        )}
      </ReadSection>
      {mode === 'new' && <NewList {...form} onCreate={onCreate} />}
      <ErrorText palette={palette} message={error && describeError(error)} />
    </View>
  );
}

type ExistingListProps = Pick<AttachFormProps, 'palette' | 'kind' | 'busy' | 'onAttach' | 'onCancel'> & {
  options: TemplateOption[];
};

function ExistingList({ palette, kind, options, busy, onAttach, onCancel }: ExistingListProps) {
  const t = useT();
  const [chosenId, choose] = useState<string | null>(null);
  const chosen = options.find(({ id }) => id === chosenId);
  const sizeOf = (count: number) =>
    count === 1 ? t(`mobile.attach.${kind}.rowOne`) : t(`mobile.attach.${kind}.rowMany`, { count });
  return (
    <>
      <Select
        searchable
        palette={palette}
        label={t(`mobile.attach.${kind}.which`)}
        searchPlaceholder={t(`mobile.attach.${kind}.search`)}
        options={options.map(({ id, name, count }) => ({ value: id, label: name, detail: sizeOf(count) }))}
        value={chosenId}
        onChange={choose}
      />
      <FormButtons
        palette={palette}
        label={t('mobile.expense.addIt')}
        busy={busy}
        disabled={!chosen}
        onPress={() => chosen && onAttach(chosen)}
        onCancel={onCancel}
      />
    </>
  );
}
