/*
 * Checks the helpers that pages share: addresses, sign-out, rewards, greeting, favourites and the
 * typing of dates. Each test gets the service from `open`, which prepares the state, signs a
 * member in on request and passes on the facade's functions, such as `dispatch` and `answer`.
 */
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeWith, member } from '../facade/facade-fixture';
import { PunchhRedeemable } from '../models/punchh.model';
import { Restaurant } from '../models/restaurant.model';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';
import { Settings } from '../settings/settings';
import { AzureGuardService } from './azure-guard.service';
import { DashboardService } from './dashboard.service';

function open(isMember = false, settings: Settings = {}) {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const facade = facadeWith({}, settings);
  if (isMember) facade.dispatch('AUTHENTICATE', member());
  return { ...facade, service: TestBed.inject(DashboardService) };
}

test('returns each address once, but keeps other flats and other cities', () => {
  const address = (id: number, building: string, city = 'Dayton') =>
    new UserDeliveryAddress({ id, building, city, streetaddress: '1 Oak Ave' });
  // Address 3 equals address 1 except for its `id`, which isn't compared, so only the first of the
  // two stays. Address 4 differs from them by its city.
  const addresses = [address(1, 'Apt 1'), address(2, 'Apt 2'), address(3, 'Apt 1'), address(4, 'Apt 1', 'Columbus')];
  const { service } = open();
  expect(service.filterDuplicateAddresses(addresses).map(({ id }) => id)).toEqual([1, 2, 4]);
  expect(service.filterDuplicateAddresses(null)).toEqual([]);
});

test('signs out after a confirmation, then returns to the previous page', async () => {
  const { service, dispatch, answer, now } = open(true);
  const goTo = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  dispatch('SET_REDIRECT', '/order');
  // Not awaited yet, because the sign-out waits for the guest's answer, which is only given on the
  // next line.
  const refused = service.handleOnLogout();
  answer(false);
  await refused;
  expect(now().authentication).toBeTruthy();
  const confirmed = service.handleOnLogout();
  answer(true);
  await confirmed;
  expect(now().authentication).toBeNull();
  expect(goTo.mock.calls).toEqual([['/order']]);
});

test("a sign-out continues on the identity provider's site, if it has one", async () => {
  const { service, answer, now } = open(true, { azure: true });
  const goTo = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  const leave = vi.spyOn(TestBed.inject(AzureGuardService), 'logout').mockReturnValue();
  const done = service.handleOnLogout();
  answer(true);
  await done;
  expect(now().authentication).toBeNull();
  // The provider's site takes over, so the router must not open a page as well.
  expect([leave.mock.calls.length, goTo.mock.calls.length]).toEqual([1, 0]);
});

// 300 points already pay for the reward that costs 300, so the next one costs 500. With 500 points
// nothing is dearer, and with 0 no next reward is given at all.
test.each([
  [0, null],
  [300, 500],
  [500, null],
])('with %i Zivar the next reward costs %s', (currentPoints, nextLevel) => {
  const { service, dispatch } = open();
  dispatch('LOYALTY_POINTS', { currentPoints });
  const prices = Object.freeze([500, 0, 300, 150]);
  const rewards = prices.map((points_required_to_redeem) => new PunchhRedeemable({ points_required_to_redeem }));
  // The list is frozen because sorting it in place would then throw. The service has to sort a
  // copy.
  expect(service.punchhPointBalanceInfo(Object.freeze(rewards) as PunchhRedeemable[]).nextLevel).toBe(nextLevel);
});

test('sorts rewards by their expiration date, and those without one last', () => {
  const { service } = open(false, { sessionm: true });
  const dates = [null, '2027-03-01', undefined, '2027-01-01', null, '2027-02-01'];
  const rewards = service.sortRewards(dates.map((date) => ({ getExpirationDate: () => date })));
  // Entries without a date all get the same sort key, and sorting is stable, so null, undefined
  // and null keep their order.
  const sorted = ['2027-01-01', '2027-02-01', '2027-03-01', null, undefined, null];
  expect(rewards.map((reward) => reward.getExpirationDate())).toEqual(sorted);
});

// The hours on both sides of each limit: 12 already belongs to the afternoon, and 20 to the
// evening.
test.each([
  [11, 'morning'],
  [12, 'afternoon'],
  [19, 'afternoon'],
  [20, 'evening'],
])("%i o'clock is in the %s", (hour, time) => {
  expect(open().service.getGreeting(hour)).toBe(`Common.Greeting.${time}`);
});

test.each([
  { who: 'a member', isMember: true, heart: true, canEdit: false },
  { who: 'a guest', isMember: false, heart: false, canEdit: true },
])('the heart for $who, and whether it can be changed', ({ isMember, heart, canEdit }) => {
  const restaurant = new Restaurant({ id: 101 });
  // Another object with the same `id`, because favourites are matched by `id`. Only this one has
  // the `externalFavorite` flag, which stops the member from changing it. For a guest the list is
  // ignored.
  const favorites = [new Restaurant({ id: 101, externalFavorite: true })];
  const { service } = open(isMember);
  expect(service.setHeartForFavoriteLocation(restaurant, favorites)).toBe(heart);
  expect(service.canEditFavoriteLocation(restaurant, favorites)).toBe(canEdit);
});

// Each row has the typed text, the expected text, whether only month and day are wanted, and the
// kind of input. For example, a 5 typed into "01/7" after the 0 gives "051/7": the month keeps
// "05", and the 1 moves to the day, which makes "05/17".
test.each([
  ['0', '0'],
  ['05', '05/'],
  ['051', '05/1'],
  ['5/', '5/'],
  ['05/17', '05/17/'],
  ['05/17', '05/17', true],
  ['05//', '05/', true],
  ['05-17', '05/17', true],
  ['05171990', '05/17', true],
  ['05/17//', '05/17/'],
  ['05171990', '05/17/1990'],
  ['05', '05', true, 'deleteContentBackward'],
  ['0|51/7', '0|5/17', true],
  ['0|51/71/990', '0|5/17/1990'],
  ['5/17', '05/17', true, 'change'],
])('a date typed as "%s" becomes "%s"', (typed, shown, monthDay = false, inputType = 'insertText') => {
  const field = document.createElement('input');
  document.body.append(field);
  field.focus();
  // The caret is at "|", or else at the end.
  const [before, after = ''] = typed.split('|');
  field.value = before + after;
  field.setSelectionRange(before.length, before.length);
  const form = new FormGroup({ birthday: new FormControl(field.value) });
  // Writes the form's value back into the field, as a bound input would. This can move the caret,
  // so the test also shows that the service restores it.
  form.valueChanges.subscribe(({ birthday }) => (field.value = birthday!));
  const event = inputType === 'change' ? new Event('change') : new InputEvent('input', { inputType });
  // Dispatching sets the event's `target`, from which the service reads the field.
  field.dispatchEvent(event);
  open().service.reformatDate(event, form, 'birthday', monthDay);
  const caret = field.selectionStart!;
  const result = `${field.value.slice(0, caret)}|${field.value.slice(caret)}`;
  expect(result).toBe(shown.includes('|') ? shown : `${shown}|`);
});
