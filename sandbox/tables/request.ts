import { Refusal } from './refusal';

/** What a request asks of one table, by names that nobody has checked yet. */
export interface Read {
  /** `*` stands for every column. */
  columns: { name: string; alias: string }[];
  embeds: Embed[];
  conditions: Condition[];
  order: Order[];
  limit: number | null;
  offset: number;
}

/** Rows of a linked table inside each row, under the name `alias`. */
export interface Embed {
  alias: string;
  relation: string;
  /** The constraint or column that tells which link is meant. */
  hint: string | null;
  /** Rows that have none of these are left out. */
  inner: boolean;
  read: Read;
}

export type Condition =
  | { kind: 'comparison'; negated: boolean; column: string; operator: string; value: string | string[] }
  | { kind: 'group'; negated: boolean; joiner: 'and' | 'or'; conditions: Condition[] };

export interface Order {
  column: string;
  /** The embedded record that holds the column. */
  embed: string | null;
  descending: boolean;
  nulls: 'first' | 'last' | null;
}

const NAME = /[a-z_]\w*/iy;
/** The way into a JSON column. */
const PATH = /(?:->>?\w+)+/y;
const QUOTED = /"(?:[^"\\]|\\.)*"/sy;

type Scanner = ReturnType<typeof scan>;

function scan(text: string) {
  let at = 0;
  const take = (pattern: RegExp): string | null => {
    pattern.lastIndex = at;
    const found = pattern.exec(text)?.[0];
    if (found === undefined) return null;
    at += found.length;
    return found;
  };
  const fail = (wanted: string): never => {
    const found = text.slice(at, at + 20) || 'the end';
    throw new Refusal(400, 'PGRST100', `Could not read "${text}"`, `Expected ${wanted}, found ${found}`);
  };
  const skip = (mark: string): boolean => {
    const there = text.startsWith(mark, at);
    if (there) at += mark.length;
    return there;
  };
  const expect = (mark: string) => {
    if (!skip(mark)) fail(`"${mark}"`);
  };
  return {
    take,
    fail,
    skip,
    expect,
    name: () => take(NAME) ?? fail('a name'),
    end: () => at === text.length || fail('the end'),
    rest: () => text.slice(at),
  };
}

const emptyRead = (): Read => ({
  columns: [],
  embeds: [],
  conditions: [],
  order: [],
  limit: null,
  offset: 0,
});

function readSelection(from: Scanner): Read {
  const read = emptyRead();
  do {
    if (from.skip('*')) {
      read.columns.push({ name: '*', alias: '*' });
      continue;
    }
    const first = from.name();
    const name = from.skip(':') ? from.name() : first;
    let hint: string | null = null;
    let inner = false;
    while (from.skip('!')) {
      const word = from.name();
      if (word === 'inner') inner = true;
      else if (word !== 'left') hint = word;
    }
    if (!from.skip('(')) {
      read.columns.push({ name, alias: first });
      continue;
    }
    const empty = from.skip(')');
    read.embeds.push({
      alias: first,
      relation: name,
      hint,
      inner,
      read: empty ? emptyRead() : readSelection(from),
    });
    if (!empty) from.expect(')');
  } while (from.skip(','));
  return read;
}

const unquote = (text: string) => text.slice(1, -1).replace(/\\(.)/gs, '$1');

function readList(from: Scanner): string[] {
  const list: string[] = [];
  from.expect('(');
  if (from.skip(')')) return list;
  do {
    const quoted = from.take(QUOTED);
    list.push(quoted === null ? (from.take(/[^,)]*/y) ?? '') : unquote(quoted));
  } while (from.skip(','));
  from.expect(')');
  return list;
}

/** Inside a group a comma or bracket ends the value, unless it is quoted or stands in braces. */
function readGroupedValue(from: Scanner): string {
  const quoted = from.take(QUOTED);
  return quoted === null ? (from.take(/\{[^}]*\}|[^,()]*/y) ?? '') : unquote(quoted);
}

function readComparison(from: Scanner, column: string, readValue: () => string): Condition {
  const negated = from.skip('not.');
  const operator = from.name();
  from.expect('.');
  const value = operator === 'in' ? readList(from) : readValue();
  return { kind: 'comparison', negated, column, operator, value };
}

function readGroup(from: Scanner, joiner: 'and' | 'or', negated: boolean): Condition {
  const conditions: Condition[] = [];
  from.expect('(');
  do {
    const innerNegated = from.take(/not\.(?=(and|or)\()/y) !== null;
    const word = from.name();
    if (word === 'and' || word === 'or') {
      conditions.push(readGroup(from, word, innerNegated));
    } else {
      const column = word + (from.take(PATH) ?? '');
      from.expect('.');
      conditions.push(readComparison(from, column, () => readGroupedValue(from)));
    }
  } while (from.skip(','));
  from.expect(')');
  return { kind: 'group', negated, joiner, conditions };
}

function readOrder(text: string): Order[] {
  const from = scan(text);
  const order: Order[] = [];
  do {
    const first = from.name();
    const embedded = from.skip('(') ? from.name() : null;
    if (embedded) from.expect(')');
    const descending = from.skip('.desc');
    if (!descending) from.skip('.asc');
    const nulls = from.skip('.nullsfirst') ? 'first' : from.skip('.nullslast') ? 'last' : null;
    order.push({ column: embedded ?? first, embed: embedded && first, descending, nulls });
  } while (from.skip(','));
  from.end();
  return order;
}

function readCount(text: string): number {
  const count = Number(text);
  if (!Number.isSafeInteger(count) || count < 0) scan(text).fail('a whole number');
  return count;
}

const NOT_FILTERS = ['select', 'columns', 'on_conflict'];

/** `customers.full_name` speaks of the embedded `customers`. */
function place(read: Read, key: string): { read: Read; word: string; negated: boolean } {
  const path = key.split('.');
  const word = path.pop() ?? '';
  const negated = path.at(-1) === 'not';
  if (negated) path.pop();
  let target = read;
  for (const step of path) {
    const embed = target.embeds.find(({ alias }) => alias === step);
    if (!embed)
      throw new Refusal(
        400,
        'PGRST108',
        `"${step}" is not embedded in the select`,
        null,
        `Select ${step}(…)`,
      );
    target = embed.read;
  }
  return { read: target, word, negated };
}

export function parseRequest(params: URLSearchParams): Read {
  const selection = scan(params.get('select') || '*');
  const whole = readSelection(selection);
  selection.end();

  for (const [key, text] of params) {
    if (NOT_FILTERS.includes(key)) continue;
    const { read, word, negated } = place(whole, key);
    if (word === 'order') read.order = readOrder(text);
    else if (word === 'limit') read.limit = readCount(text);
    else if (word === 'offset') read.offset = readCount(text);
    else {
      const from = scan(text);
      const isGroup = word === 'and' || word === 'or';
      read.conditions.push(
        isGroup ? readGroup(from, word, negated) : readComparison(from, word, () => from.take(/.*/sy) ?? ''),
      );
      from.end();
    }
  }
  return whole;
}
