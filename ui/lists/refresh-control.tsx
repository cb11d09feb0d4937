import { RefreshControl as PullToRefresh, type RefreshControlProps } from 'react-native';
import { type Palette, tintOn } from '../theme/theme';

export interface RefreshProps extends Pick<RefreshControlProps, 'refreshing' | 'onRefresh'> {
  palette: Palette;
}

/** Goes into the `refreshControl` of a scrolling view. */
export function RefreshControl({ palette, ...props }: RefreshProps) {
  const accent = tintOn(palette, palette.primary);
  return (
    <PullToRefresh {...props} colors={[accent]} tintColor={accent} progressBackgroundColor={palette.card} />
  );
}

/** Pages are pulled down on the phone; a browser has a button for it. */
export const HeaderRefresh = (_: { palette: Palette }) => null;
