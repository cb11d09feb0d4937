import { toQR } from 'toqr';

/** The white edge that scanners need, in modules. */
const EDGE = 4;

/** The text as a QR code, in a complete SVG document of its own. */
export function drawQrCode(text: string): string {
  const modules = toQR(text);
  const side = Math.sqrt(modules.length);
  const dark = Array.from(modules, (isDark, place) =>
    isDark ? `M${(place % side) + EDGE} ${Math.floor(place / side) + EDGE}h1v1h-1z` : '',
  );
  const size = side + 2 * EDGE;
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}" shape-rendering="crispEdges">` +
    `<path fill="#fff" d="M0 0h${size}v${size}h-${size}z"/><path d="${dark.join('')}"/></svg>`
  );
}
