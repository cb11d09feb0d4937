/**
 * JSON has no maps: one is written as the list of its pairs under this name. A record that has the name itself, as a
 * colleague may write one, stands whole under it.
 */
const MAP = '__map__';

/** The value with every map in it turned into something that JSON can carry. */
export function packMaps(value: unknown): unknown {
  if (value instanceof Map) return { [MAP]: Array.from(value, ([key, item]) => [key, packMaps(item)]) };
  const packed = withChildren(value, packMaps);
  return isRecord(value) && MAP in value ? { [MAP]: packed } : packed;
}

export function unpackMaps(value: unknown): unknown {
  if (!isRecord(value) || !(MAP in value)) return withChildren(value, unpackMaps);
  const packed = value[MAP];
  if (!Array.isArray(packed)) return withChildren(packed, unpackMaps);
  return new Map(packed.map(([key, item]) => [key, unpackMaps(item)]));
}

/** Lists and records without a changed child are given back as they are: most data holds no map at all. */
function withChildren(value: unknown, change: (child: unknown) => unknown): unknown {
  if (Array.isArray(value)) {
    let changed: unknown[] | undefined;
    for (const [place, child] of value.entries()) {
      const next = change(child);
      if (next === child) continue;
      changed ??= [...value];
      changed[place] = next;
    }
    return changed ?? value;
  }
  if (!isRecord(value)) return value;
  let changed: Record<string, unknown> | undefined;
  for (const key of Object.keys(value)) {
    const next = change(value[key]);
    if (next !== value[key]) changed = { ...(changed ?? value), [key]: next };
  }
  return changed ?? value;
}

function isRecord(value: unknown): value is Record<string, unknown> {
  if (typeof value !== 'object' || value === null) return false;
  const prototype = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}
