import { cleanup, render, screen } from '@testing-library/react';
import { Text } from 'react-native';
import { afterEach, expect, it } from 'vitest';
import { BottomBar, useBarBelow } from './bottom-bar';

afterEach(cleanup);

function Frame({ bars }: { bars: string[] }) {
  return (
    <>
      <Text>{useBarBelow() ? 'clear' : 'at the edge'}</Text>
      {bars.map((bar) => (
        <BottomBar key={bar} fill="black">
          {null}
        </BottomBar>
      ))}
    </>
  );
}

it('tells the screens that a bar stands below them, for as long as one does', () => {
  const { rerender } = render(<Frame bars={[]} />);
  for (const [bars, place] of [
    [['offline', 'update'], 'clear'],
    [['update'], 'clear'],
    [[], 'at the edge'],
  ] as const) {
    rerender(<Frame bars={[...bars]} />);
    expect(screen.queryByText(place)).not.toBeNull();
  }
});
