import { useState } from 'react';
import { doubtRights } from '@/data/session/rights';

interface RefreshableRead {
  isRefetching: boolean;
  refetch: () => Promise<unknown>;
}

/** Only a pull shows the spinner: most reads happen by themselves and should not stir the page. */
export function usePullToRefresh({ isRefetching, refetch }: RefreshableRead) {
  const [pulled, setPulled] = useState(false);
  return {
    refreshing: pulled && isRefetching,
    onRefresh: () => {
      doubtRights();
      setPulled(true);
      void refetch().finally(() => setPulled(false));
    },
  };
}
