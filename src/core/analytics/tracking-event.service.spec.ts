/*
 * Checks how the tracking service passes reports to providers and when it submits a referral. The
 * tests use the real store reducers and send reports through EventStateActions, so only the
 * ordering service and the providers are replaced. setUp() must come first in each test, because
 * it prepares the settings that the service reads in its constructor.
 */
import { TestBed } from '@angular/core/testing';
import { Store, provideStore } from '@ngrx/store';
import { OloOrderingService } from '../api/olo-ordering.service';
import { Basket } from '../models/basket.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateActionType } from '../state/app-state';
import { EventStateActions } from '../state/event-state-actions.service';
import { CheckoutClickedEvent, CheckoutConversionEvent, PageViewedEvent } from '../state/event.models';
import { rootReducers } from '../state/root.reducers';
import type { AnalyticsEventBuilder, NamedEvent, Params } from './analytics-event-builder';
import { AnalyticsProviderBase } from './analytics-provider.base';
import { TrackingEventService } from './tracking-event.service';

const submitBasketReferralCode = vi.fn();

function setUp(settings: Partial<typeof CoreEnvironment>) {
  // The automatic start is off, so providers start only when a test calls init().
  Object.assign(
    CoreEnvironment,
    { disableAnalyticsAutoInit: true, canTrackRWGToken: false, loggerLevels: [] },
    settings,
  );
  // The mock is shared by the tests, so earlier calls are removed. It must return a promise,
  // because handleRWG() calls catch() on the result.
  submitBasketReferralCode.mockReset().mockResolvedValue({});
  TestBed.configureTestingModule({
    providers: [provideStore(rootReducers), { provide: OloOrderingService, useValue: { submitBasketReferralCode } }],
  });
  return { tracking: TestBed.inject(TrackingEventService), report: TestBed.inject(EventStateActions) };
}

/** A provider that passes the name of each event to `note`, which may throw. */
class Listener extends AnalyticsProviderBase {
  /**
   * Any method name gives a function that returns this name with its parameters. So `pageViewed`
   * yields an event named "pageViewed", without a real builder.
   */
  override eventBuilder = new Proxy({} as AnalyticsEventBuilder, {
    get: (_, name: string) => (params: Params) => ({ name, params }),
  });

  constructor(
    private readonly isUsable: boolean,
    private readonly note: (text: string) => void,
  ) {
    super();
  }

  async initProvider(): Promise<boolean> {
    return (this.initialized = this.isUsable);
  }

  logEvent(event: NamedEvent): void {
    this.note(`${event.name} ${event.params['title'] ?? ''}`);
  }
}

const page = (title: string) => new PageViewedEvent({ url: '/', title });

test('each available provider gets each event once', async () => {
  const { tracking, report } = setUp({ production: true });
  const heard: string[] = [];
  const unheard = vi.fn();
  // This provider stands before the working one on purpose: if its error left takeReport(), the
  // loop over the providers would end and the last one would hear nothing.
  const broken = () => {
    throw new Error('blocked by the browser');
  };

  report.pageViewed(page('Menu'));
  report.pageViewed(page('Bag'));
  await tracking.init([
    new Listener(false, unheard),
    new Listener(true, broken),
    new Listener(true, (text) => heard.push(text)),
  ]);
  expect(heard).toEqual(['pageViewed Menu', 'pageViewed Bag']); // the events before the start

  // A second start must not subscribe to the reports again, or the next two events would be heard
  // twice. `production` keeps its warning out of the output.
  await tracking.init();
  report.pageViewed(page('Checkout'));
  report.addedToBasket([]);
  expect(heard.slice(2)).toEqual(['pageViewed Checkout', 'addedToBasket ']);
  expect(unheard).not.toHaveBeenCalled();
});

test('submits a referral with the first basket and at each checkout, until an order is placed', async () => {
  vi.useFakeTimers();
  history.replaceState(null, '', '?rwg_token=abc');
  const { tracking, report } = setUp({ canTrackRWGToken: true });
  // The token is gone from the address before the delayed start reads it, so "abc" can only come
  // from the address that was kept when the service was created.
  history.replaceState(null, '', '/'); // the next page opens immediately
  const basket = new Basket({ id: 'b1' });
  TestBed.inject(Store).dispatch({ type: AppStateActionType.SET_BASKET, payload: basket });
  await vi.advanceTimersByTimeAsync(2500);
  expect(submitBasketReferralCode.mock.calls).toEqual([[basket, 'abc']]);

  // The service listens to reports only after init(), even with no providers.
  await tracking.init([]);
  report.checkoutClicked(new CheckoutClickedEvent({ products: [] }));
  expect(submitBasketReferralCode).toHaveBeenCalledTimes(2);
  // An order removes the token from the state, so the next click on checkout submits nothing and
  // the count stays at 2.
  report.checkout(new CheckoutConversionEvent({ products: [] }));
  report.checkoutClicked(new CheckoutClickedEvent({ products: [] }));
  expect(submitBasketReferralCode).toHaveBeenCalledTimes(2);
});
