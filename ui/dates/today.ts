import type { UseQueryResult } from '@tanstack/react-query';
import { useEffect, useSyncExternalStore } from 'react';
import { watchAppState } from '@/platform/app-state';
import { MINUTE_MS, zonedToday } from '@/rules';
import { dayKey } from './dates';

/** The calendar day of the zone, or of the device; a screen that stays open overnight moves on with it. */
export function useToday(zone?: string): string {
  const today = () => (zone ? zonedToday(zone) : dayKey(new Date()));
  return useSyncExternalStore(watchClock, today, today);
}

function watchClock(onChange: () => void): () => void {
  const timer = setInterval(onChange, MINUTE_MS);
  const stopWatching = watchAppState(onChange);
  return () => {
    clearInterval(timer);
    stopWatching();
  };
}

type DailyRead = Pick<UseQueryResult, 'dataUpdatedAt' | 'refetch'>;

/** Reads what is about today again once another day has begun. */
export function useReadEachDay({ dataUpdatedAt, refetch }: DailyRead): void {
  const now = useToday();
  const isOfAnotherDay = dataUpdatedAt > 0 && dayKey(new Date(dataUpdatedAt)) !== now;
  useEffect(() => {
    if (isOfAnotherDay) void refetch({ cancelRefetch: false });
  }, [isOfAnotherDay, refetch]);
}

/** Midnight on the device's clock, as an ISO text. */
export const startOfToday = () => new Date(new Date().setHours(0, 0, 0, 0)).toISOString();
