import type { DashboardPayload, DashboardWidget } from '@/rules/schemas/dashboard-payload';

type WidgetOf<Kind extends DashboardPayload['kind']> = DashboardWidget & {
  payload: Extract<DashboardPayload, { kind: Kind }>;
};

/** What stands together on the page. */
export type Block =
  | { id: string; kind: 'stats'; widgets: WidgetOf<'stat'>[] }
  | { id: string; kind: 'actions'; widgets: WidgetOf<'action'>[] }
  | { id: string; kind: 'one'; widget: DashboardWidget };

const isOf = <Kind extends DashboardPayload['kind']>(
  kind: Kind,
  widget: DashboardWidget,
): widget is WidgetOf<Kind> => widget.payload.kind === kind;

/** Keeps the member's order; figures and buttons that follow each other share a block. */
export function blocksOf(widgets: readonly DashboardWidget[]): Block[] {
  const blocks: Block[] = [];
  for (const widget of widgets) {
    const last = blocks.at(-1);
    const { id } = widget;
    if (isOf('stat', widget)) {
      if (last?.kind === 'stats') last.widgets.push(widget);
      else blocks.push({ id, kind: 'stats', widgets: [widget] });
    } else if (isOf('action', widget)) {
      if (last?.kind === 'actions') last.widgets.push(widget);
      else blocks.push({ id, kind: 'actions', widgets: [widget] });
    } else blocks.push({ id, kind: 'one', widget });
  }
  return blocks;
}
