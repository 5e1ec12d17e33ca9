import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { Restaurant } from '../models/restaurant.model';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { DashboardService } from './dashboard.service';

function serviceFor(authentication: object | null) {
  TestBed.configureTestingModule({
    providers: [{ provide: AppStateSelectors, useValue: { now: () => ({ authentication }) } }],
  });
  return TestBed.inject(DashboardService);
}

test('a saved address shows once, another flat of the house is another address', () => {
  const address = (id: number, building: string) =>
    new UserDeliveryAddress({ id, building, streetaddress: '1 Oak Ave' });
  const addresses = [address(1, 'Apt 1'), address(2, 'Apt 2'), address(3, 'Apt 1')];
  const service = serviceFor(null);
  expect(service.filterDuplicateAddresses(addresses).map(({ id }) => id)).toEqual([1, 2]);
  expect(service.filterDuplicateAddresses(null)).toEqual([]);
});

test.each([
  { who: 'a member', user: {}, heart: true, canEdit: false },
  { who: 'a guest', user: null, heart: false, canEdit: true },
])('the heart and its lock for $who', ({ user, heart, canEdit }) => {
  const restaurant = new Restaurant({ id: 101 });
  const favorites = [new Restaurant({ id: 101, externalFavorite: true })];
  const service = serviceFor(user);
  expect(service.setHeartForFavoriteLocation(restaurant, favorites)).toBe(heart);
  expect(service.canEditFavoriteLocation(restaurant, favorites)).toBe(canEdit);
});

test.each([
  ['0', '0'],
  ['05', '05/'],
  ['051', '05/1'],
  ['5/', '5/'],
  ['05/17', '05/17/'],
  ['05/17', '05/17', true],
  ['05', '05', true, 'deleteContentBackward'],
])('a date typed as "%s" becomes "%s"', (typed, shown, monthDay = false, inputType = 'insertText') => {
  const form = new FormGroup({ birthday: new FormControl(typed) });
  const event = { target: { value: typed }, inputType } as unknown as Event;
  serviceFor(null).reformatDate(event, form, 'birthday', monthDay);
  expect(form.value.birthday).toBe(shown);
});
