/*
 * Builds a complete map style in memory, with streets, a river and a park around each sample city
 * and around the middle of the country. Shapes are designed in blocks from a centre, and `at`
 * converts them to degrees. Each shape carries a kind, by which the layers select and paint it;
 * later layers cover earlier ones.
 */
import { CITIES, type City } from './stores.data';

type Point = [number, number];
type Town = Pick<City, 'latitude' | 'longitude'>;

/** The brand's map colours. */
const COLOURS = { land: '#ece8e4', road: '#ffffff', park: '#cfe8c6', water: '#a9d2f6' };
/**
 * In degrees of latitude, about 440 metres. `at` multiplies it by 1.3 eastwards, because a degree
 * of longitude is shorter: about 0.77 of one of latitude at 40° north.
 */
const BLOCK = 0.004;
const BLOCKS = 14;

/**
 * Includes both ends: steps(-1, 1) gives -1, 0, 1.
 */
const steps = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_none, index) => from + index);
const round = (value: number) => Math.round(value * 1e5) / 1e5;
/** A point, in blocks from the centre. The street grid is slightly rotated. */
const at = ({ latitude, longitude }: Town, east: number, north: number): Point => [
  round(longitude + (east + north * 0.18) * BLOCK * 1.3),
  round(latitude + (north - east * 0.18) * BLOCK),
];

const line = (kind: string, coordinates: Point[]) => ({
  type: 'Feature',
  properties: { kind },
  geometry: { type: 'LineString', coordinates },
});

function streetsOf(city: Town) {
  return steps(-BLOCKS, BLOCKS).flatMap((block) => {
    // True for -12, -8 and so on up to 12. The remainder of -12 is -0, which also equals 0.
    const isMain = block % 4 === 0;
    // Main streets continue outside the town.
    const end = isMain ? BLOCKS * 2 : BLOCKS;
    const kind = isMain ? 'main' : 'street';
    return [
      line(kind, [at(city, block, -end), at(city, block, end)]),
      line(kind, [at(city, -end, block), at(city, end, block)]),
    ];
  });
}

/**
 * The river swings between 3 and 8 blocks east of the centre.
 */
const riverOf = (city: Town) =>
  line(
    'river',
    steps(-60, 60).map((north) => at(city, 5.5 + 2.5 * Math.sin(north / 6), north)),
  );

function parkOf(city: Town) {
  // A GeoJSON ring must end at its first corner.
  const corners: Point[] = [
    [-7, 1],
    [-4, 1],
    [-4, 4],
    [-7, 4],
    [-7, 1],
  ];
  const coordinates = [corners.map(([east, north]) => at(city, east + 0.1, north + 0.1))];
  return { type: 'Feature', properties: { kind: 'park' }, geometry: { type: 'Polygon', coordinates } };
}

/**
 * The kind is also the layer's id. The two widths apply at zoom 8 and 16; between them the line
 * grows exponentially.
 */
const layer = (kind: string, colour: string, widths: [number, number]) => ({
  id: kind,
  type: 'line',
  source: 'towns',
  filter: ['==', ['get', 'kind'], kind],
  layout: { 'line-cap': 'round', 'line-join': 'round' },
  paint: {
    'line-color': colour,
    'line-width': ['interpolate', ['exponential', 1.6], ['zoom'], 8, widths[0], 16, widths[1]],
  },
});

/** The centre of the app's map until a place is chosen. */
const MIDDLE_OF_THE_COUNTRY = { latitude: 39.8283, longitude: -98.5795 };

/** An invented map of each sample city, which needs no fonts or external tiles. */
export const MAP_STYLE = {
  version: 8,
  name: "Mapley's",
  sources: {
    towns: {
      type: 'geojson',
      data: {
        type: 'FeatureCollection',
        features: [...CITIES, MIDDLE_OF_THE_COUNTRY].flatMap((town) => [
          parkOf(town),
          riverOf(town),
          ...streetsOf(town),
        ]),
      },
    },
  },
  layers: [
    { id: 'land', type: 'background', paint: { 'background-color': COLOURS.land } },
    layer('street', COLOURS.road, [0.3, 12]),
    {
      id: 'park',
      type: 'fill',
      source: 'towns',
      filter: ['==', ['get', 'kind'], 'park'],
      paint: { 'fill-color': COLOURS.park },
    },
    // The river covers side streets. Main streets cross it.
    layer('river', COLOURS.water, [2, 70]),
    layer('main', COLOURS.road, [1, 22]),
  ],
};
