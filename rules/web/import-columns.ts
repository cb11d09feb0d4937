import { IMPORT_TARGETS, type ImportField, type ImportTarget } from './import-targets';

/** The column that holds each field; null while none is chosen. */
export type ColumnMapping = Partial<Record<string, number | null>>;

export function findImportTarget(key: string): ImportTarget | undefined {
  return IMPORT_TARGETS.find((target) => target.key === key);
}

/** Everything that a column can be chosen for, the record that it belongs to first. */
export function mappableFields({ linkField, fields }: ImportTarget): ImportField[] {
  if (!linkField) return [...fields];
  const { key, label, aliases } = linkField;
  return [{ key, label, type: 'text', required: true, aliases }, ...fields];
}

const normalise = (header: string) =>
  header
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, ' ')
    .trim();

/** Guesses the columns by their headers: those that name a field outright go first, then the likely ones. */
export function suggestColumnMapping(headers: readonly string[], target: ImportTarget): ColumnMapping {
  const fields = mappableFields(target);
  const names = headers.map(normalise);
  const columns = new Map<string, number>();

  const claim = (isNamedBy: (name: string, alias: string) => boolean) => {
    for (const { key, aliases } of fields.filter((field) => !columns.has(field.key))) {
      const taken = new Set(columns.values());
      const column = names.findIndex(
        (name, index) => name !== '' && !taken.has(index) && aliases.some((alias) => isNamedBy(name, alias)),
      );
      if (column >= 0) columns.set(key, column);
    }
  };
  claim((name, alias) => name === alias);
  claim((name, alias) => name.includes(alias) || alias.includes(name));
  return Object.fromEntries(fields.map(({ key }) => [key, columns.get(key) ?? null]));
}
