import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { facadeWith, refusal, restaurant } from '../../core/facade/facade-fixture';
import { Menu } from '../../core/models/menu.model';
import { UserDeliveryAddress } from '../../core/models/user-delivery-address.model';
import { CustomFinderService } from './custom-finder.service';
import { GlobalErrorStateService } from './global-error-state.service';

function setUp(answers = {}) {
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), provideRouter([{ path: '**', children: [] }])],
  });
  const { alerts } = facadeWith(answers);
  return { alerts, finder: TestBed.inject(CustomFinderService), router: TestBed.inject(Router) };
}

test.each([
  ['', '/location/main/menu/shakes'],
  ['?savedProductId=7', '/location/main/menu/shakes?savedProductId=7'],
  ['?rewardFlowId=5&savedProductId=7', '/order/my-bag?rewardFlowId=5'],
])('keeps the URL’s reward or saved product: %s', async (query, address) => {
  const { finder, router } = setUp();
  const hidden = [{ key: 'hidden', value: 'true' }];
  const menu = new Menu({ categories: [{ name: 'Sauces', metadata: hidden }, { name: 'Shakes' }] });
  await router.navigateByUrl(`/order${query}`);
  await finder.redirectToFirstCategory(restaurant(1, { slug: 'main' }), menu);
  expect(router.url).toBe(address);
});

test.each([
  ['No delivery services are available to handle this order at this time.', true],
  ['This address is too far away.', false],
])(
  'shows the failed delivery "%s" in an alert, and on the page if no delivery service accepts orders',
  async (message, isMarked) => {
    const { finder, alerts } = setUp({ createBasket: refusal(200, message) });
    const shop = restaurant(1, { isavailable: true, supportsonlineordering: true });
    await finder.basketAttempt([shop], new UserDeliveryAddress({ zipcode: '02110' }));
    const { dispatchOrderErrorState$ } = TestBed.inject(GlobalErrorStateService);
    expect(await firstValueFrom(dispatchOrderErrorState$)).toBe(isMarked);
    expect(alerts()).toMatchObject([{ description: [message] }]);
  },
);
