import { BreakpointObserver } from '@angular/cdk/layout';
import { TestBed } from '@angular/core/testing';
import { provideStore } from '@ngrx/store';
import { of } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { Restaurant } from '../models/restaurant.model';
import { DevicePosition } from '../native/device-position.adapter';
import { GorvelMapProvider } from '../providers/map-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { EnhancedMapFeatures } from '../settings/settings';
import { LocationStateActions } from '../state/location-state-actions.service';
import { LocationStateSelectors } from '../state/location-state-selectors.service';
import { rootReducers } from '../state/root.reducers';
import { TemplateService } from '../util/template.service';
import { MapProviderService } from './map-provider.service';
import { MapboxMapProvider } from './mapbox-map.provider';

/** Fake maps that aren't removed yet. */
const maps: FakeMap[] = [];

class FakeMap {
  zoom = 12;
  readonly flyTo = vi.fn();
  private readonly listeners: [string, () => void][] = [];

  constructor({ container }: { container: string }) {
    if (!document.getElementById(container)) throw new Error('No such container');
    maps.push(this);
  }
  on(event: string, listener: () => void) {
    this.listeners.push([event, listener]);
  }
  emit(event: string) {
    for (const [name, listener] of this.listeners) if (name === event) listener();
  }
  getZoom() {
    return this.zoom;
  }
  isZooming() {
    return !Number.isInteger(this.zoom);
  }
  getCenter() {
    return { wrap: () => ({ lng: -84, lat: 39 }) };
  }
  addControl() {
    return this;
  }
  remove() {
    maps.splice(maps.indexOf(this), 1);
  }
}

class FakeMarker {
  private readonly element: HTMLElement;

  constructor({ element }: { element: HTMLElement }) {
    this.element = element;
  }
  setLngLat() {
    return this;
  }
  addTo() {
    document.body.append(this.element);
    return this;
  }
  getElement() {
    return this.element;
  }
  remove() {
    this.element.remove();
  }
}

const library = {
  Map: FakeMap,
  Marker: FakeMarker,
  GeolocateControl: class {
    once = vi.fn();
  },
  NavigationControl: class {},
};
/** The script of the library. */
const loadScript = vi.fn(async () => ({ loaded: true }));
const places = [101, 102].map((id) => new Restaurant({ id, latitude: 39, longitude: -84 }));
const pin = (id: number) => document.getElementById(`${id}`)!;

function provide(features: EnhancedMapFeatures | undefined, isNarrow = false) {
  Object.assign(CoreEnvironment, {
    enhancedMapFeatures: features,
    mapProvider: 'mapbox',
    mapboxAccessToken: 'key',
    loggerLevels: [],
  });
  document.body.innerHTML = '<div id="mapbox"></div><div id="mapboxM"></div>';
  const actions = {
    getLocations: vi.fn(() => Promise.resolve()),
    setActiveDrawerLocation: vi.fn(),
    toggleLocationDrawer: vi.fn(),
  };
  const position = { isAvailable: () => true, read: () => Promise.resolve({ coords: { latitude: 1, longitude: 2 } }) };
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootReducers),
      { provide: GorvelMapProvider, useValue: async () => MapboxMapProvider },
      { provide: AppStateActions, useValue: actions },
      { provide: TemplateService, useValue: { loadScript } },
      { provide: DevicePosition, useValue: position },
      { provide: BreakpointObserver, useValue: { observe: () => of({ matches: isNarrow }) } },
    ],
  });
  return { map: TestBed.inject(MapProviderService), actions };
}

beforeEach(() => Object.assign(window, { mapboxgl: library }));
afterEach(() => {
  maps.length = 0;
  loadScript.mockClear();
  document.body.innerHTML = '';
  document.getElementById('mapboxStyles')?.remove();
});

test('restaurants have pins, the selected one looks different, and all are removed', async () => {
  const { map } = provide({ animateMapPinOnInteract: true });
  map.setCustomMarkerStyle({ width: '40px', onInteract: { width: '68px' } });
  expect(await map.initMap()).toBe(true);
  map.setLocations(places);
  map.focusMap({ lat: 39, lng: -84 }, 12);
  const widths = () => [101, 102].map((id) => pin(id).style.width);
  expect(widths()).toEqual(['40px', '40px']);

  map.onSelectedLocationMarker(101);
  map.onHoverMarker(102);
  expect(widths()).toEqual(['68px', '68px']);
  map.onLeaveMarker(102);
  map.onLeaveMarker(101);
  expect(widths()).toEqual(['68px', '40px']);
  map.onSelectedLocationMarker(102);
  expect(widths()).toEqual(['40px', '68px']);

  map.setLocations([]);
  expect(pin(101)).toBeNull();
  vi.useFakeTimers();
  map.unmountMapInstance();
  await map.initMap();
  expect(maps.length, 'after a quick return').toBe(1);
  map.unmountMapInstance();
  await vi.advanceTimersByTimeAsync(500);
  expect(maps).toEqual([]);
});

test('a pin scrolls to its card, and opens the drawer if the settings allow it', async () => {
  const features: EnhancedMapFeatures = { suppressLocationMarkerEvent: true };
  const { map, actions } = provide(features);
  await map.initMap();
  map.initMarkerForLocation(places[0]);
  pin(101).click();
  expect(TestBed.inject(LocationStateSelectors).now().scrollLocationToView).toBe(101);
  expect(actions.toggleLocationDrawer).not.toHaveBeenCalled();
  features.suppressLocationMarkerEvent = false;
  pin(101).click();
  expect(actions.setActiveDrawerLocation).toHaveBeenCalledWith(places[0]);
  expect(actions.toggleLocationDrawer).toHaveBeenCalledWith(true);
});

test('the map flies only once for each request', async () => {
  const { map } = provide({});
  await map.initMap();
  map.focusMap({ lat: 39, lng: -84 }, 12);
  expect(maps[0].flyTo).not.toHaveBeenCalled();
  TestBed.inject(LocationStateActions).requestFlyToLocation(true);
  map.focusMap({ lat: 39, lng: -84 }, 12);
  map.focusMap({ lat: 39, lng: -84 }, 12);
  expect(maps[0].flyTo).toHaveBeenCalledOnce();
});

test('a flight that interrupts another ends at the same zoom', async () => {
  const { map } = provide({});
  await map.initMap();
  const landings = () => maps[0].flyTo.mock.calls.map(([flight]) => flight.zoom);
  map.flyToMyLocation(-84, 39);
  maps[0].zoom = 5; // during the movement
  map.flyToMyLocation(-83, 39);
  maps[0].emit('moveend');
  maps[0].zoom = 14; // set by the guest
  map.flyToMyLocation(-84, 39);
  maps[0].emit('moveend');
  maps[0].zoom = 5.5; // during a movement started by the map's own button
  map.flyToMyLocation(-83, 39);
  expect(landings()).toEqual([12, 12, 14, 10]);
});

test('zooming starts one search after a pause, but not after a flight to a restaurant', async () => {
  vi.useFakeTimers();
  const { map, actions } = provide({});
  await map.initMap();
  const zoomTo = (zoom: number) => {
    maps[0].emit('zoomstart');
    maps[0].zoom = zoom;
    maps[0].emit('zoomend');
  };
  map.onSelectedLocationMarker(101);
  zoomTo(9);
  await vi.advanceTimersByTimeAsync(2000);
  expect(map.getZoom()).toBe(10);

  zoomTo(8);
  await vi.advanceTimersByTimeAsync(400);
  zoomTo(11);
  await vi.advanceTimersByTimeAsync(2000);
  expect(actions.getLocations.mock.calls).toEqual([[39, -84, 6]]);
  expect(map.getZoom()).toBe(11);
});

test('there is no map if the page is left before the library loads, or if that fails', async () => {
  const { map } = provide({}, true);
  const tooShort = map.initMap();
  map.unmountMapInstance();
  await tooShort;
  expect(loadScript).not.toHaveBeenCalled();

  loadScript.mockImplementationOnce(async () => {
    map.unmountMapInstance();
    return { loaded: true };
  });
  await map.initMap();
  expect(maps).toEqual([]);

  loadScript.mockResolvedValueOnce({ loaded: false });
  expect(await map.initMap()).toBe(false);
});
