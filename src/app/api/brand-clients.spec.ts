import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { FakePlatform } from '../../core/api/platform-fixture';
import { GlobalService } from '../../core/shell/global.service';
import { changeSettings } from '../settings/environment';
import { CustomGorvelLocationService } from './custom-gorvel-location.service';
import { CustomOloOrderingService } from './custom-olo-ordering.service';

test('requests each menu separately, and suggests places of every kind', async () => {
  changeSettings({ apiBaseUrl: FakePlatform.BASE, supportsAPIv5: true });
  const platform = new FakePlatform({ 'GET /mapbox': { features: [] } });
  TestBed.configureTestingModule({ providers: [platform.providers, { provide: GlobalService, useValue: {} }] });
  const ordering = TestBed.inject(CustomOloOrderingService);
  await Promise.all([ordering.localMenu(42), ordering.localMenu(42, { refresh: true })]);
  await firstValueFrom(TestBed.inject(CustomGorvelLocationService).mapBoxPlaceSearch('Dayton', 39, -84));
  expect(platform.sent.map(({ line, marks }) => `${line} ${marks}`.trim())).toEqual([
    'GET /olo/restaurants/42/menu?gorvel=add-restaurant-to-menu ttl=300 transformer=menu key=42_menu update-cache=0',
    'GET /olo/restaurants/42/menu?gorvel=add-restaurant-to-menu ttl=300 transformer=menu key=42_menu update-cache=1',
    'GET /mapbox/geocoding/v5/mapbox.places/Dayton.json?country=us,pr,vi,gu,mp,ca&proximity=-84,39',
  ]);
});
