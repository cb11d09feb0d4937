/** Making an Intl formatter costs far more than using it, so each is made once for its arguments and kept. */
export function buildOnce<Arguments extends string[], Built>(build: (...args: Arguments) => Built) {
  const built = new Map<string, { value: Built }>();
  return (...args: Arguments): Built => {
    const key = args.join('\n');
    const known = built.get(key) ?? { value: build(...args) };
    built.set(key, known);
    return known.value;
  };
}
