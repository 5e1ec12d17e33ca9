import { TestBed } from '@angular/core/testing';
import { startPlatform, TestPlatform } from '../../../core/util/local-platform-fixture';
import { openApp, TestApp } from '../../facade/app-fixture';
import { ComboService } from './combo.service';

let platform: TestPlatform;
let app: TestApp;

beforeEach(async () => {
  platform = await startPlatform();
  app = openApp(platform);
  await app.actions.createBasket(101);
});
afterEach(() => platform.stop());

test('suggests products of the selected menu, in the platform’s order; none after a failure', async () => {
  const { basket, selectedMenu } = app.now();
  const ask = (slug: string) => TestBed.inject(ComboService).getPDPCrossSells(slug, basket!.id);
  const drinks = selectedMenu!.categories.find(({ name }) => name.startsWith('Drinks'))!;
  drinks.products.shift();

  const suggestions = await ask('maple-classic');
  expect(suggestions!.map(({ name }) => name)).toEqual(['Maple Classic', 'Maple-Salt Fries', 'Chocolate Chip Cookie']);
  expect(suggestions![1].category?.name).toBe('Sides');

  await platform.demo('next?on=cross-sell&status=500');
  expect(await ask('smoky-bacon')).toBeUndefined();
});
