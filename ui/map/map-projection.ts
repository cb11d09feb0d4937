export interface Coordinate {
  lat: number;
  lng: number;
}

interface Place {
  x: number;
  y: number;
}

const TILE = 256;
const MAX_LATITUDE = 85.05112878;
const [CLOSEST, WIDEST, ONE_POINT] = [18, 2, 15];
const FIT_MARGIN = 64;

/** Where a point lies on the square map of the whole world at a zoom level, in pixels. */
function project({ lat, lng }: Coordinate, zoom: number): Place {
  const world = TILE * 2 ** zoom;
  const phi = (Math.max(-MAX_LATITUDE, Math.min(MAX_LATITUDE, lat)) * Math.PI) / 180;
  return {
    x: ((lng + 180) / 360) * world,
    y: ((1 - Math.log(Math.tan(phi) + 1 / Math.cos(phi)) / Math.PI) / 2) * world,
  };
}

function ends(values: number[]) {
  const [least, most] = [Math.min(...values), Math.max(...values)];
  return { middle: (least + most) / 2, span: most - least };
}

/** The closest zoom level at which all points lie inside a frame with some room around them. */
function fittingZoom(points: readonly Coordinate[], width: number, height: number): number {
  if (points.length === 1) return ONE_POINT;
  for (let zoom = CLOSEST; zoom > WIDEST; zoom--) {
    const places = points.map((point) => project(point, zoom));
    const fits =
      ends(places.map(({ x }) => x)).span <= width - FIT_MARGIN &&
      ends(places.map(({ y }) => y)).span <= height - FIT_MARGIN;
    if (fits) return zoom;
  }
  return WIDEST;
}

/** Each point's place in a frame that shows them all, in the order given. */
export function placeInFrame(points: readonly Coordinate[], width: number, height: number): Place[] {
  if (points.length === 0) return [];
  const zoom = fittingZoom(points, width, height);
  const centre = project(
    { lat: ends(points.map(({ lat }) => lat)).middle, lng: ends(points.map(({ lng }) => lng)).middle },
    zoom,
  );
  return points.map((point) => {
    const { x, y } = project(point, zoom);
    return { x: x - centre.x + width / 2, y: y - centre.y + height / 2 };
  });
}

/** The part of the world that holds all points, a little widened; the middle of Europe when there is none. */
export function regionOf(points: readonly Coordinate[]) {
  if (points.length === 0) return { latitude: 50, longitude: 10, latitudeDelta: 24, longitudeDelta: 24 };
  const [lat, lng] = [ends(points.map((point) => point.lat)), ends(points.map((point) => point.lng))];
  const delta = (span: number) => Math.max(0.02, span * 1.4);
  return {
    latitude: lat.middle,
    longitude: lng.middle,
    latitudeDelta: delta(lat.span),
    longitudeDelta: delta(lng.span),
  };
}
