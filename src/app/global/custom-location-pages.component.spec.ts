import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Params, provideRouter } from '@angular/router';
import { provideStore } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { GorvelCMSService } from '../../core/api/gorvel-cms.service';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { MapProviderService } from '../../core/maps/map-provider.service';
import { StateSummary } from '../../core/models/cms-content.model';
import { Restaurant } from '../../core/models/restaurant.model';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { SeoService } from '../../core/shell/seo.service';
import { rootReducers } from '../../core/state/root.reducers';
import { screenOf } from '../../core/util/screen-fixture';
import { CustomFinderService } from '../location/custom-finder.service';
import { CustomLocationPagesComponent } from './custom-location-pages.component';

const lake = { name: 'Salt Lake City', count: 2, datauri: '/ut/lake' };
const utah = new StateSummary({ name: 'UT', displayName: 'Utah', count: 2, cities: [lake] });
const store = new Restaurant({ id: 113, name: 'Liberty Road', isavailable: true, supportsonlineordering: true });

async function open(params: Params) {
  const cms = {
    getStates: vi.fn(async () => [utah]),
    getCityInfo: async () => ({ name: lake.name, restaurants: [store] }),
  };
  const seo = { addSeoData: vi.fn(), setCustomMetaData: vi.fn() };
  const finder = { basketAttempt: vi.fn(async () => undefined) };
  const chosen = new Restaurant({ id: 101, name: 'Main Street' });
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideStore(rootReducers, { initialState: { appState: { selectedLocation: chosen } as never } }),
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: { params: of(params), snapshot: { params } } },
      { provide: GorvelCMSService, useValue: cms },
      { provide: SeoService, useValue: seo },
      { provide: CustomFinderService, useValue: finder },
      ...[AppStateActions, MapProviderService, NativeShellService].map((provide) => ({ provide, useValue: {} })),
    ],
  });
  const fixture = TestBed.createComponent(CustomLocationPagesComponent);
  const { element, settle, tap, text } = screenOf(fixture);
  const enter = async () => {
    fixture.componentInstance.ionViewWillEnter();
    await new Promise((resolve) => setTimeout(resolve));
    await settle();
  };
  const heading = () => text('h1');
  const links = () =>
    [...element.querySelectorAll('li > a')].map((a) => [a.textContent!.trim(), a.getAttribute('href')]);
  return { cms, seo, finder, enter, heading, links, tap, text };
}

test('opens all states, a state, and the restaurants of a city', async () => {
  const all = await open({});
  await all.enter();
  expect(all.heading()).toBe("All Mapley's Locations");
  expect(all.links()).toEqual([['Utah (2)', '/locations/UT']]);
  expect(all.seo.addSeoData).toHaveBeenCalled();

  TestBed.resetTestingModule();
  const state = await open({ state: 'ut' });
  await state.enter();
  expect(state.heading()).toBe("Mapley's Locations in Utah");
  // Only the first space becomes a hyphen.
  expect(state.links()).toEqual([['Salt Lake City (2)', '/locations/UT/Salt-Lake%20City']]);
  const [{ description }] = state.seo.setCustomMetaData.mock.lastCall!;
  expect(description).toMatch(/^Explore Mapley's\. Main Street, UT\. Order pick up or delivery\. .* and more!$/);

  TestBed.resetTestingModule();
  const city = await open({ state: 'UT', city: 'salt-lake city' });
  await city.enter();
  expect(city.heading()).toBe("Mapley's Locations in Salt Lake City, Utah");
  await city.tap('Start Order at Liberty Road');
  expect(city.finder.basketAttempt).toHaveBeenCalledWith([store], null, undefined, undefined);
});

test('shows a place without restaurants, and can load the directory again after a failure', async () => {
  const unknown = await open({ state: 'UT', city: 'Atlantis' });
  await unknown.enter();
  expect(unknown.text()).toContain('No restaurant there yet');

  TestBed.resetTestingModule();
  const page = await open({});
  page.cms.getStates.mockRejectedValueOnce(new Error());
  await page.enter();
  await page.tap('Try Again');
  await vi.waitFor(() => expect(page.links()).toHaveLength(1));
});
