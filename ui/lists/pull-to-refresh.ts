import { useState } from 'react';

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
      setPulled(true);
      void refetch().finally(() => setPulled(false));
    },
  };
}
