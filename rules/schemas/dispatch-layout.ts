/*
 * Lists the widgets of the dispatch board and checks its layouts, which are normalized first so
 * that one unlisted type does not fail them all.
 */
import { z } from 'zod';
import { BOARD_COLUMNS, normalizeLayout, widgetFields } from './widget-board';

export const DISPATCH_WIDGET_TYPES = [
  'unassignedJobs',
  'lateJobs',
  'unscheduledBacklog',
  'techniciansToday',
  'liveMap',
  'availableNow',
  'timeOffToday',
  'jobsByStage',
  'todayProgress',
  'vehicles',
  'recentlyCompleted',
] as const;

export const DISPATCH_GRID_COLUMNS = BOARD_COLUMNS;

export const dispatchWidgetTypeSchema = z.enum(DISPATCH_WIDGET_TYPES);

export const dispatchWidgetInstanceSchema = z.object({ ...widgetFields, type: dispatchWidgetTypeSchema });

export const dispatchLayoutSchema = z.object({ widgets: z.array(dispatchWidgetInstanceSchema) });

/**
 * A value without a widgets array comes back as the same value, which leaves its refusal to the
 * schema.
 */
export function normalizeDispatchLayoutInput(value: unknown): unknown {
  return normalizeLayout(value, DISPATCH_WIDGET_TYPES);
}
