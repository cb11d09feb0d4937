import { Children, type ComponentProps, isValidElement, memo, useState } from 'react';
import {
  FlatList,
  type FlatListProps,
  type ListRenderItem,
  type ListRenderItemInfo,
  View,
} from 'react-native';
import { usePageEnd } from './fab';
import { keyboardScroll } from './keyboard-scroll';
import { END_THRESHOLD } from './paged-query';
import { RefreshControl } from './refresh-control';
import { useScrollEdge } from './scroll-edge';
import type { Palette } from './theme';
import { RowGround, type RowPlaces } from './thumb';

interface ListProps<Item>
  extends Omit<
    FlatListProps<Item>,
    | 'renderItem'
    | 'keyExtractor'
    | 'refreshControl'
    | 'refreshing'
    | 'onRefresh'
    | 'CellRendererComponent'
    | 'ItemSeparatorComponent'
  > {
  palette: Palette;
  keyExtractor: (item: Item, index: number) => string;
  renderItem: ListRenderItem<Item>;
  refreshing?: boolean;
  onRefresh?: () => void;
  /** Leaves room for the add button. */
  fab?: boolean;
}

/** A list of any length: it draws what is near the visible part and keeps it fresh on a pull. */
export function List<Item>({
  palette,
  renderItem,
  keyExtractor,
  refreshing = false,
  onRefresh,
  fab = false,
  contentContainerStyle,
  ...props
}: ListProps<Item>) {
  const paddingBottom = usePageEnd(fab);
  const [places] = useState<RowPlaces>(() => new Map());
  const { edge, onScroll } = useScrollEdge(palette);
  return (
    <>
      {edge}
      <FlatList
        {...keyboardScroll}
        onEndReachedThreshold={END_THRESHOLD}
        initialNumToRender={12}
        windowSize={11}
        scrollEventThrottle={16}
        {...props}
        onScroll={(event) => {
          onScroll(event);
          props.onScroll?.(event);
        }}
        keyExtractor={keyExtractor}
        CellRendererComponent={Cell}
        renderItem={(info) => (
          <Row {...info} id={keyExtractor(info.item, info.index)} places={places} render={renderItem} />
        )}
        refreshControl={
          onRefresh && <RefreshControl palette={palette} refreshing={refreshing} onRefresh={onRefresh} />
        }
        contentContainerStyle={[{ flexGrow: 1, paddingBottom }, contentContainerStyle]}
      />
    </>
  );
}

interface RowProps<Item> extends ListRenderItemInfo<Item> {
  id: string;
  places: RowPlaces;
  render: ListRenderItem<Item>;
}

const Row = <Item,>({ id, places, render, ...info }: RowProps<Item>) => (
  <RowGround id={id} index={info.index} places={places}>
    {render(info)}
  </RowGround>
);

type CellProps = ComponentProps<NonNullable<FlatListProps<unknown>['CellRendererComponent']>>;

const drawCell = ({ style, onLayout, onFocusCapture, children }: CellProps) => (
  <View style={style} onLayout={onLayout} onFocusCapture={onFocusCapture}>
    {children}
  </View>
);

/** What draws the cell's row: a new one may draw the same item differently. */
const renderOf = ({ children }: CellProps) =>
  Children.map(children, (child) => isValidElement<RowProps<unknown>>(child) && child.props.render)?.[0];

/** The list draws its whole window anew for every few rows of scrolling: cells that stay the same sit it out. */
const Cell = memo(
  drawCell,
  (last, next) => last.item === next.item && last.index === next.index && renderOf(last) === renderOf(next),
);
