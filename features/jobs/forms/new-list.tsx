import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { Draft } from '@/data/sending/use-draft';
import { useT } from '@/data/translation';
import {
  Button,
  Field,
  FormButtons,
  Heading,
  IconButton,
  type Palette,
  radius,
  Select,
  SwitchRow,
  spacing,
  type,
} from '@/ui';
import {
  type DraftRow,
  isText,
  type ListKind,
  newRow,
  optionsOf,
  toDefinitions,
  type WrittenList,
} from './draft-rows';
import type { SafetyFormField } from './questions';

interface NewListProps {
  palette: Palette;
  kind: ListKind;
  draft: Draft<WrittenList>;
  busy: boolean;
  onCreate: (name: string, questions: SafetyFormField[]) => void;
  onCancel: () => void;
}

/** A checklist or safety form that is written on the spot, question by question. */
export function NewList({ palette, kind, draft, busy, onCreate, onCancel }: NewListProps) {
  const t = useT();
  const [firstRow] = useState(() => newRow(1));
  const { name } = draft.value;
  const rows = draft.value.rows.length > 0 ? draft.value.rows : [firstRow];
  const setRows = (next: DraftRow[]) => draft.change((now) => ({ ...now, rows: next }));

  const questions = toDefinitions(rows, kind);
  const unfinished = questions.length > 0 ? rows.length - questions.length : 0;
  return (
    <>
      <Field
        palette={palette}
        label={t(`mobile.attach.${kind}.nameLabel`)}
        placeholder={t(`mobile.attach.${kind}.namePlaceholder`)}
        hint={t('mobile.attach.savedForBusiness')}
        autoCapitalize="sentences"
        value={name}
        onChangeText={(typed) => draft.change((now) => ({ ...now, name: typed }))}
      />
      {rows.map((row, place) => (
        <RowEditor
          key={row.id}
          palette={palette}
          kind={kind}
          row={row}
          number={place + 1}
          onChange={(change) => setRows(rows.map((other) => (other === row ? { ...row, ...change } : other)))}
          onRemove={rows.length > 1 ? () => setRows(rows.filter((other) => other !== row)) : undefined}
        />
      ))}
      <Button
        variant="quiet"
        size="small"
        palette={palette}
        label={t(`mobile.attach.${kind}.addRow`)}
        onPress={() => setRows([...rows, newRow(rows.length + 1)])}
      />
      {unfinished > 0 && (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {unfinished === 1
            ? t(`mobile.attach.${kind}.unfinishedOne`)
            : t(`mobile.attach.${kind}.unfinishedMany`, { count: unfinished })}
        </Text>
      )}
      <FormButtons
        palette={palette}
        label={t('mobile.attach.saveAndAdd')}
        busy={busy}
        disabled={name.trim() === '' || questions.length === 0}
        onPress={() => onCreate(name.trim(), questions)}
        onCancel={() => {
          draft.drop();
          onCancel();
        }}
      />
    </>
  );
}

const TYPES = [
  ['checkbox', 'safetyForms.editor.checkboxOption'],
  ['input', 'safetyForms.editor.textInputOption'],
  ['textarea', 'safetyForms.editor.textAreaOption'],
  ['yesno', 'safetyForms.editor.yesNoOption'],
  ['select', 'safetyForms.editor.multipleChoiceOption'],
] as const;

const SAFETY_TYPES = [
  ...TYPES,
  ['signature', 'safetyForms.editor.signatureOption'],
  ['photo', 'mobile.message.attachment'],
  ['gps', 'safetyForms.editor.gpsOption'],
] as const;

interface RowEditorProps {
  palette: Palette;
  kind: ListKind;
  row: DraftRow;
  /** Its place, from 1. */
  number: number;
  onChange: (change: Partial<DraftRow>) => void;
  /** Absent for the only row. */
  onRemove?: () => void;
}

function RowEditor({ palette, kind, row, number, onChange, onRemove }: RowEditorProps) {
  const t = useT();
  const types = kind === 'safety' ? SAFETY_TYPES : TYPES;
  const lacksChoices = row.label.trim() !== '' && optionsOf(row).length === 0;
  return (
    <View style={[styles.row, { borderColor: palette.border }]}>
      <View style={styles.heading}>
        <Heading palette={palette} style={{ flex: 1 }}>
          {t(`mobile.attach.${kind}.rowHeading`, { number })}
        </Heading>
        {onRemove && (
          <IconButton
            palette={palette}
            icon="close"
            label={t(`mobile.attach.${kind}.removeRow`, { number })}
            onPress={onRemove}
          />
        )}
      </View>
      <Field
        palette={palette}
        label={t('mobile.attach.whatItAsks')}
        placeholder={t(
          kind === 'safety' ? 'mobile.attach.questionPlaceholder' : 'mobile.attach.itemPlaceholder',
        )}
        value={row.label}
        onChangeText={(label) => onChange({ label })}
      />
      <Select
        palette={palette}
        label={t('mobile.attach.answeredWith')}
        options={types.map(([value, key]) => ({ value, label: t(key) }))}
        value={row.type}
        onChange={(value) => onChange({ type: value })}
      />
      {isText(row) && (
        <Field
          palette={palette}
          label={t('mobile.attach.hint')}
          placeholder={t('mobile.attach.hintPlaceholder')}
          value={row.inputLabel}
          onChangeText={(inputLabel) => onChange({ inputLabel })}
        />
      )}
      {row.type === 'select' && (
        <Field
          palette={palette}
          label={t('mobile.attach.choices')}
          placeholder={t('mobile.attach.choicesPlaceholder')}
          hint={t('mobile.attach.choicesHint')}
          error={lacksChoices ? t('mobile.attach.needChoices') : null}
          value={row.optionsText}
          onChangeText={(optionsText) => onChange({ optionsText })}
        />
      )}
      {kind === 'safety' && (
        <SwitchRow
          palette={palette}
          label={t('safetyForms.editor.requiredLabel')}
          hint={t('mobile.attach.requiredHint')}
          value={row.required}
          onChange={(required) => onChange({ required })}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { gap: spacing.md, padding: spacing.md, borderWidth: 1, borderRadius: radius.md },
  heading: { flexDirection: 'row', alignItems: 'center' },
});
