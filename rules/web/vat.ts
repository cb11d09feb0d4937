import { roundHalfUp } from '../money';

/** Whole cents; rates are percentages. */
export interface VatSplit {
  netCents: number;
  vatCents: number;
  grossCents: number;
}

export interface VatPosition {
  outputCents: number;
  inputCents: number;
  /** The size of the difference, whoever owes it. */
  netCents: number;
  direction: 'payable' | 'reclaimable' | 'nil';
}

const chargesVat = (rate: number) => Number.isFinite(rate) && rate > 0;

/** Takes the VAT out of an amount that includes it. */
export function splitGrossVat(grossCents: number, rate: number): VatSplit {
  const netCents = chargesVat(rate) ? roundHalfUp(grossCents / (1 + rate / 100)) : grossCents;
  return { netCents, vatCents: grossCents - netCents, grossCents };
}

export function addVatToNet(netCents: number, rate: number): VatSplit {
  const vatCents = chargesVat(rate) ? roundHalfUp((netCents * rate) / 100) : 0;
  return { netCents, vatCents, grossCents: netCents + vatCents };
}

export function splitChargedAmount(amountCents: number, rate: number | null, includesVat: boolean): VatSplit {
  return includesVat ? splitGrossVat(amountCents, rate ?? 0) : addVatToNet(amountCents, rate ?? 0);
}

/** What is owed to the tax office, or back from it: VAT on sales against VAT on purchases. */
export function vatPosition(input: { outputCents: number; inputCents: number }): VatPosition {
  const { outputCents, inputCents } = input;
  const owed = outputCents - inputCents;
  const direction = owed > 0 ? 'payable' : 'reclaimable';
  return { outputCents, inputCents, netCents: Math.abs(owed), direction: owed === 0 ? 'nil' : direction };
}
