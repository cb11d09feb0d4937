import { calculateLineItemTotals, type PricedLine, unroundedAmounts } from '../documents/tax-and-totals';
import { roundToCent } from '../money';

/** An invoice's tax line by line, as accounting packages want it. Major units. */
export interface TaxSplit {
  perLine: number[];
  totalTax: number;
  discount: number;
}

export interface TaxCode {
  /** Null when the rate cannot be read. */
  ratePercent: number | null;
}

export interface TaxRateInput {
  ourRatePercent?: number | null;
  /** The connected company charges sales tax at all. */
  usingSalesTax: boolean;
  /** The code that the business mapped its rate to. */
  mappedCode?: TaxCode | null;
  /** The company works the tax out itself, from the customer's address. */
  automated: boolean;
}

export interface TaxRateComparison {
  status:
    | 'no_rate'
    | 'sales_tax_off'
    | 'unmapped_automated'
    | 'unmapped_manual'
    | 'unreadable'
    | 'aligned'
    | 'mismatch';
  ourRatePercent: number | null | undefined;
  theirRatePercent: number | null;
  totalsCanDiffer: boolean;
}

const ALIGNED_WITHIN_POINTS = 0.005;

/** The lines add up to the invoice's tax, which is rounded only once: the last taxed line takes what is over. */
export function accountingTaxSplit(lines: readonly PricedLine[], discount = 0, defaultRate = 0): TaxSplit {
  const totalTax = calculateLineItemTotals(lines, discount, defaultRate).taxCents / 100;
  const { taken, taxes } = unroundedAmounts(lines, discount, defaultRate);
  const perLine = taxes.map(roundToCent);
  const over = roundToCent(totalTax - roundToCent(perLine.reduce((total, tax) => total + tax, 0)));
  const lastTaxed = lines.findLastIndex((line) => line.taxable);
  return {
    perLine: perLine.map((tax, index) => (index === lastTaxed ? roundToCent(tax + over) : tax)),
    totalTax,
    discount: roundToCent(taken),
  };
}

/** Tells whether the accounting package will come to the same totals. */
export function compareTaxRates(input: TaxRateInput): TaxRateComparison {
  const { ourRatePercent, usingSalesTax, mappedCode, automated } = input;
  const result = (
    status: TaxRateComparison['status'],
    totalsCanDiffer: boolean,
    theirRatePercent: number | null = null,
  ) => ({ status, ourRatePercent, theirRatePercent, totalsCanDiffer });

  if (!ourRatePercent || ourRatePercent < 0) return result('no_rate', false);
  if (!usingSalesTax) return result('sales_tax_off', true);
  if (!mappedCode) return automated ? result('unmapped_automated', true) : result('unmapped_manual', false);
  const theirs = mappedCode.ratePercent;
  if (theirs === null) return result('unreadable', true);
  return Math.abs(theirs - ourRatePercent) <= ALIGNED_WITHIN_POINTS
    ? result('aligned', false, theirs)
    : result('mismatch', true, theirs);
}

/** The code closest to our rate first; codes without a rate come last. */
export function rankTaxCodesByRate<Code extends TaxCode>(
  codes: readonly Code[],
  ourRatePercent?: number | null,
): Code[] {
  const distance = ({ ratePercent }: Code) => Math.abs((ratePercent ?? 0) - (ourRatePercent ?? 0));
  return [
    ...codes.filter((code) => code.ratePercent !== null).sort((a, b) => distance(a) - distance(b)),
    ...codes.filter((code) => code.ratePercent === null),
  ];
}
