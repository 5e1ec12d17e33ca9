import { TestBed } from '@angular/core/testing';
import { Store, provideStore } from '@ngrx/store';
import { OloOrderingService } from '../api/olo-ordering.service';
import { Basket } from '../models/basket.model';
import { ANALYTICS_OPERATIONS, AnalyticsProvider } from '../providers/analytics-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateActionType } from '../state/app-state';
import { EventStateActions } from '../state/event-state-actions.service';
import { CheckoutClickedEvent, CheckoutConversionEvent, PageViewedEvent } from '../state/event.models';
import { rootReducers } from '../state/root.reducers';
import { TrackingEventService } from './tracking-event.service';

const submitBasketReferralCode = vi.fn();

function setUp(settings: Partial<typeof CoreEnvironment>) {
  Object.assign(
    CoreEnvironment,
    { disableAnalyticsAutoInit: true, canTrackRWGToken: false, loggerLevels: [] },
    settings,
  );
  submitBasketReferralCode.mockReset().mockResolvedValue({});
  TestBed.configureTestingModule({
    providers: [provideStore(rootReducers), { provide: OloOrderingService, useValue: { submitBasketReferralCode } }],
  });
  return { tracking: TestBed.inject(TrackingEventService), report: TestBed.inject(EventStateActions) };
}

/** Writes down what it hears, or fails at it. */
function provider(hasInitialized: boolean, hear: (text: string) => void): AnalyticsProvider {
  const operations = ANALYTICS_OPERATIONS.map((name) => [
    name,
    (event: { title?: string }) => hear(`${name} ${event.title ?? ''}`),
  ]);
  return { ...Object.fromEntries(operations), hasInitialized, initProvider: async () => hasInitialized };
}

const page = (title: string) => new PageViewedEvent({ url: '/', title });

test('each provider that is ready hears of each event once', async () => {
  const { tracking, report } = setUp({ production: true });
  const heard: string[] = [];
  const unheard = vi.fn();
  const broken = () => {
    throw new Error('blocked by the browser');
  };

  report.pageViewed(page('Menu'));
  report.pageViewed(page('Bag'));
  await tracking.init([provider(false, unheard), provider(true, broken), provider(true, (text) => heard.push(text))]);
  expect(heard).toEqual(['pageViewed Bag']); // the last one before the start

  await tracking.init();
  report.pageViewed(page('Checkout'));
  report.addedToBasket([]);
  expect(heard.slice(1)).toEqual(['pageViewed Checkout', 'addedToBasket ']);
  expect(unheard).not.toHaveBeenCalled();
});

test('a referral goes along with the basket until the order is placed', async () => {
  vi.useFakeTimers();
  history.replaceState(null, '', '?rwg_token=abc');
  const { tracking, report } = setUp({ canTrackRWGToken: true });
  const basket = new Basket({ id: 'b1' });
  TestBed.inject(Store).dispatch({ type: AppStateActionType.SET_BASKET, payload: basket });
  await vi.advanceTimersByTimeAsync(2500);
  history.replaceState(null, '', '/');
  expect(submitBasketReferralCode.mock.calls).toEqual([[basket, 'abc']]);

  await tracking.init([]);
  report.checkoutClicked(new CheckoutClickedEvent({ products: [] }));
  expect(submitBasketReferralCode).toHaveBeenCalledTimes(2);
  report.checkout(new CheckoutConversionEvent({ products: [] }));
  report.checkoutClicked(new CheckoutClickedEvent({ products: [] }));
  expect(submitBasketReferralCode).toHaveBeenCalledTimes(2);
});
