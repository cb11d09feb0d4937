import type { ReactNode } from 'react';
import { useCurrency } from '@/data/business-settings';
import { lineCents, type PurchaseOrderLine } from '@/rules';
import { Card, DetailRow, formatCurrency, formatNumber, type Palette } from '@/ui';

interface OrderedLinesProps {
  palette: Palette;
  title: string;
  lines: readonly PurchaseOrderLine[];
  sums: readonly { label: string; value: string }[];
  children?: ReactNode;
}

/** The lines of an order or a bill with what each comes to. */
export function OrderedLines({ palette, title, lines, sums, children }: OrderedLinesProps) {
  const currency = useCurrency();
  // Two lines may be the same; they stay in their order.
  const amounts = lines.map((line, place) => ({
    id: place,
    label: `${line.description} × ${formatNumber(line.quantity)}`,
    value: formatCurrency(lineCents(line), currency),
  }));
  return (
    <Card palette={palette} title={title}>
      {amounts.map(({ id, ...amount }) => (
        <DetailRow key={id} numeric palette={palette} {...amount} />
      ))}
      {sums.map((sum) => (
        <DetailRow key={sum.label} numeric palette={palette} {...sum} />
      ))}
      {children}
    </Card>
  );
}
