export interface SmsCost {
  encoding: 'gsm7' | 'ucs2';
  units: number;
  segments: number;
  /** How much more the text can take before it costs another segment. */
  unitsUntilNextSegment: number;
}

/** The GSM 03.38 default alphabet, in the order of its codes and without the escape. */
const BASIC = new Set(
  '@£$¥èéùìòÇ\nØø\rÅåΔ_ΦΓΛΩΠΨΣΘΞÆæßÉ !"#¤%&\'()*+,-./0123456789:;<=>?' +
    '¡ABCDEFGHIJKLMNOPQRSTUVWXYZÄÖÑÜ§¿abcdefghijklmnopqrstuvwxyzäöñüà',
);
/** Written as an escape and a character: two units each. */
const EXTENSION = new Set('\f^{}\\[~]|€');

const SEGMENT_UNITS = {
  gsm7: { single: 160, joined: 153 },
  ucs2: { single: 70, joined: 67 },
};

export function smsEncoding(text: string): SmsCost['encoding'] {
  return Array.from(text).every((character) => BASIC.has(character) || EXTENSION.has(character))
    ? 'gsm7'
    : 'ucs2';
}

export function smsCost(text: string): SmsCost {
  const encoding = smsEncoding(text);
  const escapes = encoding === 'gsm7' ? Array.from(text).filter((character) => EXTENSION.has(character)) : [];
  const units = text.length + escapes.length;
  const { single, joined } = SEGMENT_UNITS[encoding];
  if (units <= single) return { encoding, units, segments: 1, unitsUntilNextSegment: single - units };
  const segments = Math.ceil(units / joined);
  return { encoding, units, segments, unitsUntilNextSegment: segments * joined - units };
}

export function smsSegments(text: string): number {
  return smsCost(text).segments;
}

export { smsSegments as smsSegmentsFor };
