import { MapCenter } from '../providers/map-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { toRadians } from '../util/number';
import { LngLat, MapboxMap } from './mapbox-library';

const STEPS = 50;
const EARTH_RADIUS_MILES = 3958.8;
const BLUE = 'rgba(0, 0, 255, 0.2)';

/** Draws the search radius on the map, and replaces an earlier circle. */
export function drawSearchCircle(map: MapboxMap, center: MapCenter, miles: number): void {
  const { searchRadiusHollow, searchRadiusFillColor, searchRadiusBorderThickness } =
    CoreEnvironment.enhancedMapFeatures ?? {};
  if (map.getLayer('outline')) map.removeLayer('outline');
  if (map.getLayer('polygon')) {
    map.removeLayer('polygon');
    map.removeSource('polygon');
  }
  map.addSource('polygon', { type: 'geojson', data: circle(center, miles) });
  const fill = { 'fill-color': searchRadiusHollow ? 'rgba(0, 0, 0, 0)' : BLUE };
  map.addLayer({ id: 'polygon', type: 'fill', source: 'polygon', paint: fill });
  if (!searchRadiusHollow) return;
  const line = { 'line-color': searchRadiusFillColor || BLUE, 'line-width': searchRadiusBorderThickness || 30 };
  map.addLayer({ id: 'outline', type: 'line', source: 'polygon', paint: line });
}

function circle({ lat, lng }: MapCenter, miles: number) {
  const angle = miles / EARTH_RADIUS_MILES;
  const from = toRadians(lat);
  const corners = Array.from({ length: STEPS + 1 }, (_, step): LngLat => {
    const bearing = (-2 * Math.PI * (step % STEPS)) / STEPS;
    const to = Math.asin(Math.sin(from) * Math.cos(angle) + Math.cos(from) * Math.sin(angle) * Math.cos(bearing));
    const east = Math.atan2(
      Math.sin(bearing) * Math.sin(angle) * Math.cos(from),
      Math.cos(angle) - Math.sin(from) * Math.sin(to),
    );
    return [lng + (east * 180) / Math.PI, (to * 180) / Math.PI];
  });
  return { type: 'Feature', properties: {}, geometry: { type: 'Polygon', coordinates: [corners] } };
}
