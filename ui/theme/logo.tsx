import type { ReactNode } from 'react';
import { View } from 'react-native';
import { G, Path, Svg } from '@/platform/drawing';
import { LOGO_LAYOUT, LOGO_T, LOGO_TILE, LOGO_TVL, LOGO_WORDMARK } from './logo-paths';
import type { Palette } from './theme';

interface LogoProps {
  palette: Palette;
  size?: number;
}

/** The mark alone; compact, with a single letter. */
export function LogoMark({ palette, size = 48, compact = false }: LogoProps & { compact?: boolean }) {
  return (
    <Drawing width={size} height={size} viewBox="0 0 64 64">
      <Path d={LOGO_TILE} fill={palette.logoTile} />
      <Path d={compact ? LOGO_T : LOGO_TVL} fill={palette.logoInk} />
    </Drawing>
  );
}

const { mark, stackedGap, stackedNameSize } = LOGO_LAYOUT;
const nameScale = stackedNameSize / 100;
const nameWidth = LOGO_WORDMARK.width * nameScale;
const width = Math.max(mark, nameWidth);
const nameTop = mark + stackedGap;
const height = nameTop + LOGO_WORDMARK.height * nameScale;
const centred = (part: number) => ((width - part) / 2).toFixed(2);

/** The mark over the name. */
export function LogoStacked({ palette, size = 104 }: LogoProps) {
  return (
    <Drawing
      width={(size * width) / height}
      height={size}
      viewBox={`0 0 ${width.toFixed(2)} ${height.toFixed(2)}`}
    >
      <G transform={`translate(${centred(mark)}, 0)`}>
        <Path d={LOGO_TILE} fill={palette.logoTile} />
        <Path d={LOGO_TVL} fill={palette.logoInk} />
      </G>
      <G transform={`translate(${centred(nameWidth)}, ${nameTop}) scale(${nameScale})`}>
        <Path d={LOGO_WORDMARK.path} fill={palette.foreground} />
      </G>
    </Drawing>
  );
}

interface DrawingProps {
  width: number;
  height: number;
  viewBox: string;
  children: ReactNode;
}

/** A drawing can't tell a phone's screen reader its name; the box around it can. */
function Drawing({ width, height, viewBox, children }: DrawingProps) {
  return (
    <View accessible role="img" aria-label="Tavrel" style={{ width, height }}>
      <Svg width={width} height={height} viewBox={viewBox}>
        {children}
      </Svg>
    </View>
  );
}
