import {
  calculateLineItemTotals,
  type DocumentAmounts,
  type LineItem,
  type LineItemTotals,
  totalArguments,
} from './tax-and-totals';

/**
 * An estimate can leave its customer a choice: alternatives, of which one is taken, and extras to take or
 * leave. A selection holds the positions of the lines that were picked; every other line always counts.
 */
type ChoiceLine = Pick<LineItem, 'optionGroup' | 'optional'>;

export interface OptionGroup {
  name: string;
  indices: number[];
}

const groupOf = (line: ChoiceLine | undefined) => line?.optionGroup?.trim() || null;
const ascending = (positions: Iterable<number>) => [...new Set(positions)].sort((a, b) => a - b);

export function isGroupMember(line: ChoiceLine): boolean {
  return groupOf(line) !== null;
}

export function isOptionalItem(line: ChoiceLine): boolean {
  return line.optional === true && !isGroupMember(line);
}

/** The alternatives, in the order of their first lines. */
export function optionGroups(lines: readonly ChoiceLine[]): OptionGroup[] {
  const groups = new Map<string, number[]>();
  for (const [position, line] of lines.entries()) {
    const name = groupOf(line);
    if (name !== null) groups.set(name, [...(groups.get(name) ?? []), position]);
  }
  return Array.from(groups, ([name, indices]) => ({ name, indices }));
}

/** What is picked before the customer chooses: every extra, and the first of the alternatives. */
export function defaultSelection(lines: readonly ChoiceLine[]): number[] {
  return normaliseSelection(lines, [...lines.keys()]);
}

export function selectGroupChoice(
  lines: readonly ChoiceLine[],
  selection: readonly number[],
  position: number,
): readonly number[] {
  const group = groupOf(lines[position]);
  if (group === null) return selection;
  return ascending([...selection.filter((other) => groupOf(lines[other]) !== group), position]);
}

export function toggleOptionalItem(
  lines: readonly ChoiceLine[],
  selection: readonly number[],
  position: number,
): readonly number[] {
  const line = lines[position];
  if (!line || !isOptionalItem(line)) return selection;
  return selection.includes(position)
    ? selection.filter((other) => other !== position)
    : ascending([...selection, position]);
}

/** A valid selection from a stored or received one: existing extras, and one line of each group. */
export function normaliseSelection(lines: readonly ChoiceLine[], selection: readonly number[]): number[] {
  const picked = new Set(selection);
  const extras = [...lines.entries()].flatMap(([position, line]) =>
    isOptionalItem(line) && picked.has(position) ? position : [],
  );
  const alternatives = optionGroups(lines).flatMap(
    ({ indices }) => indices.find((position) => picked.has(position)) ?? indices.slice(0, 1),
  );
  return ascending([...extras, ...alternatives]);
}

/** The lines that a selection keeps. It may hold several of a group: `normaliseSelection` sees to that. */
export function applySelection<Line extends ChoiceLine>(
  lines: readonly Line[],
  selection: readonly number[],
): Line[] {
  return lines.filter(
    (line, position) => selection.includes(position) || !(isGroupMember(line) || isOptionalItem(line)),
  );
}

/** What an estimate comes to for a customer who leaves its choices as they are. */
export const estimateTotals = (lines: readonly LineItem[], discount = 0, defaultRate = 0): LineItemTotals =>
  calculateLineItemTotals(applySelection(lines, defaultSelection(lines)), discount, defaultRate);

/** The same for a stored estimate, which may charge no tax whatever the rates of its lines. */
export const storedEstimateTotals = (estimate: DocumentAmounts<LineItem>): LineItemTotals =>
  estimateTotals(...totalArguments(estimate));
