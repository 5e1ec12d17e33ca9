import { getRadiusOnZoom } from './map-search-radius';

test.each([
  [13, 1.5, 0.8],
  [11, 6, 3.5],
  [10.99, 10.5, 6.3],
  [3.2, 1050, 560],
])('at zoom %d the search radius is %d miles on a wide screen, %d on a narrow one', (zoom, wide, narrow) => {
  expect([getRadiusOnZoom(zoom, false), getRadiusOnZoom(zoom, true)]).toEqual([wide, narrow]);
});
