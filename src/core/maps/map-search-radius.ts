/** Search radii in miles by minimum zoom, for wide and narrow screens. */
const RADII: readonly [zoom: number, wide: number, narrow: number][] = [
  [13, 1.5, 0.8],
  [12, 3, 1.6],
  [11, 6, 3.5],
  [10, 7 * 1.5, 7 * 0.9],
  [9, 7 * 3, 7 * 1.6],
  [8, 7 * 7, 7 * 4.5],
  [7, 7 * 12, 7 * 8],
  [6, 7 * 26, 7 * 14],
  [5, 7 * 50, 7 * 27],
  [4, 7 * 100, 7 * 55],
  [-Infinity, 7 * 150, 7 * 80],
];

/** Returns the search radius in miles for this zoom. */
export function getRadiusOnZoom(zoom: number, isNarrow: boolean): number {
  const [, wide, narrow] = RADII.find(([least]) => zoom >= least) ?? RADII[RADII.length - 1];
  return isNarrow ? narrow : wide;
}
