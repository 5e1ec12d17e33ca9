/*
 * Runs the review service with a simulated API, phone and app store. The first test replaces the
 * dialog by a spy and checks only when the guest is asked; the others open the real dialog and tap
 * its buttons. The service's promise settles only after the dialog has closed, so these tests
 * start it without `await`, tap, and await it at the end.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { facadeWith, member } from '../../facade/facade-fixture';
import { DefaultTranslations } from '../../i18n/default-translations';
import { AlertModalConfig } from '../../models/alert-modal-config.model';
import { MobileAppSettings } from '../../models/device-settings.model';
import { LastSessionOrder } from '../../models/last-session-order.model';
import { Order } from '../../models/order.model';
import { DeviceInfo } from '../../native/device-info.adapter';
import { StoreReview } from '../../native/store-review.adapter';
import { Settings } from '../../settings/settings';
import { screenOf } from '../../util/screen-fixture';
import { GlobalModalService } from '../global-modal.service';
import { NativeShellService } from '../native-shell.service';
import { AppReview } from './app-review.service';

const ON_PHONE: Settings = { isMobileApp: true, apiBaseUrl: '/api', apiClientId: 'mapleys' };
/**
 * The dates in the table below are relative to this time.
 */
const NOW = new Date('2026-06-15T12:00:00Z');

/** Simulates a phone with a new order. `posted` contains the URL and body of each request. */
function setUp(settings: Partial<MobileAppSettings> = {}, environment: Settings = {}) {
  const shell = { openStore: vi.fn() };
  const store = { request: vi.fn(async () => undefined) };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: NativeShellService, useValue: shell },
      { provide: StoreReview, useValue: store },
      { provide: DeviceInfo, useValue: { installedApp: async () => ({ version: '5.2' }) } },
    ],
  });
  const posted: [string, unknown][] = [];
  // An object, so that a test can let requests fail after the setup.
  const answer = { fails: false };
  const gorvelRequest = ({ url, body }: { url: string; body: unknown }) => {
    // Recorded before the outcome is chosen, so that failed requests can be checked too.
    posted.push([url, body]);
    return answer.fails ? new Error('offline') : {};
  };
  const { dispatch, now } = facadeWith({ gorvelRequest }, { ...ON_PHONE, ...environment });
  const translate = TestBed.inject(TranslateService);
  // The tests find buttons by these English texts.
  translate.setTranslation('en', DefaultTranslations);
  translate.use('en');
  const order = (id: string) =>
    dispatch('SET_LAST_SESSION_ORDER', new LastSessionOrder({ orderResponse: new Order({ id, oloid: '77' }) }));
  order('o1');
  // Needed even if empty, because the service never asks while there are no settings at all.
  dispatch('MOBILE_APP_SETTINGS', new MobileAppSettings(settings));
  return { reviews: TestBed.inject(AppReview), dispatch, now, order, posted, answer, shell, store };
}

const dialog = () => document.querySelector<HTMLIonModalElement>('ion-modal');

async function opened() {
  // Waits for the class and not just for the element, so that taps start when the dialog is shown.
  await vi.waitFor(() => expect(dialog()?.classList).toContain('show-modal'));
  // The dialog isn't part of a component fixture. Settling therefore means waiting for a timeout,
  // before which pending promise callbacks have run.
  return screenOf({ whenStable: () => new Promise((resolve) => setTimeout(resolve)) } as never, dialog()!);
}

// The limit is 3 months, counted with fractions. From March 26 to June 15 it is about 2.65, so the
// guest isn't asked; from March 14 it is a little over 3, so they are. Without a stored date the
// count starts in 1970.
test.each<[string, Partial<MobileAppSettings>, Settings, boolean]>([
  ['never reviewed', {}, {}, true],
  ['2 months and 20 days ago', { lastAppReview: '2026-03-26T12:00:00Z' }, {}, false],
  ['3 months and a day ago', { lastAppReview: '2026-03-14T12:00:00Z' }, {}, true],
  ['does not want to be asked', { saidDoNotAskAboutReview: true }, {}, false],
  ['in a browser', {}, { isMobileApp: false }, false],
])('%s: asks at most once for an order', async (_, settings, environment, isAsked) => {
  // Only the date is fixed. Real timers keep running.
  vi.useFakeTimers({ now: NOW, toFake: ['Date'] });
  const { reviews, order } = setUp(settings, environment);
  const ask = vi.spyOn(reviews, 'createReviewModal').mockResolvedValue();
  await reviews.initReviewProcess();
  // The order is still "o1", which the service remembers, so this call must not ask again.
  await reviews.initReviewProcess();
  expect(ask).toHaveBeenCalledTimes(isAsked ? 1 : 0);
  // The spy has stored no review date, so the new order alone decides that the guest is asked
  // again.
  order('o2');
  await reviews.initReviewProcess();
  expect(ask).toHaveBeenCalledTimes(isAsked ? 2 : 0);
});

test('waits in the queue while another question is open', async () => {
  const { reviews, dispatch } = setUp();
  dispatch('OPEN_ALERT_MODAL', new AlertModalConfig({ title: 'Log Out' }));
  const done = reviews.initReviewProcess();
  // The service loads the component before it queues the dialog, so the entry doesn't appear at
  // once.
  await vi.waitFor(() => expect(TestBed.inject(GlobalModalService).modalQueue).toHaveLength(1));
  expect(dialog()).toBeNull();
  dispatch('CLOSE_ALERT_MODAL', null);
  await (await opened()).tap('Loved it!');
  await done;
});

test('a happy member gets the phone’s prompt, or the app store if there is none', async () => {
  const { reviews, now, shell, store } = setUp();
  // Only the first request fails. In the second round the mock resolves again, like a phone with a
  // prompt.
  store.request.mockRejectedValueOnce(new Error('not implemented'));
  for (const hasPrompt of [false, true]) {
    // Called directly, because `initReviewProcess` would refuse the second round for the same
    // order.
    const done = reviews.createReviewModal(async () => (await import('./app-review.component')).AppReviewComponent);
    await (await opened()).tap('Loved it!');
    await done;
    // Holds in both rounds: the first opens the store, and the second must not open it again.
    expect(shell.openStore).toHaveBeenCalledOnce();
    // Opening the store page stores no date; only a prompt does.
    expect(!!now().mobileAppSettings?.lastAppReview).toBe(hasPrompt);
  }
});

test('stores that the member doesn’t want to be asked again', async () => {
  // The unrelated setting shows that the service merges its change into the known settings instead
  // of replacing them.
  const { reviews, now } = setUp({ onboardingComplete: true });
  const done = reviews.initReviewProcess();
  await (await opened()).tap("Don't ask me again");
  await done;
  expect(now().mobileAppSettings).toMatchObject({ saidDoNotAskAboutReview: true, onboardingComplete: true });
});

test('an unhappy member sends the form, and isn’t told that it was submitted if that fails', async () => {
  const { reviews, dispatch, posted, answer } = setUp();
  dispatch('AUTHENTICATE', member({ firstName: 'Ann', lastName: 'Lee' }));
  answer.fails = true;
  const done = reviews.initReviewProcess();
  const screen = await opened();
  await screen.tap('Not the best');
  await screen.tap('Tell us');
  await screen.tap('Submit');
  // This tap on Submit came with an empty form, so only the error may appear.
  expect(posted).toEqual([]);
  expect(screen.text('#issue-error')).toBe('Please choose an issue.');

  const fill = (field: HTMLInputElement, value: string) => {
    // Setting a value from code fires no event, but Angular's forms listen for one: `change` for a
    // select, `input` for a text area.
    field.value = value;
    field.dispatchEvent(new Event(field.matches('select') ? 'change' : 'input'));
  };
  fill(dialog()!.querySelector('select')! as never, 'Food Quality');
  fill(dialog()!.querySelector('textarea')! as never, 'Cold fries');
  await screen.tap('Submit');
  // The request starts only after the app version was read, so it has to be awaited.
  await vi.waitFor(() => expect(posted).toHaveLength(1));
  await screen.settle();
  expect(screen.text()).toContain('Thank you!');
  // The slide with the thanks appears in any case, but this sentence needs a successful request.
  expect(screen.text()).not.toContain('Your review has been submitted.');
  await screen.tap('Done');
  await done;
  // There is still just one request after Done, so closing the dialog hasn't sent the complaint
  // again.
  expect(posted).toEqual([
    [
      '/api/reviews/notify?clientid=mapleys',
      {
        outcome: 'bad',
        issue_category: 'Food Quality',
        description: 'Cold fries',
        customer_name: 'Ann Lee',
        customer_email: 'ann@example.com',
        date: expect.any(String),
        platform: 'web app',
        app_version: '5.2',
        orderId: '77',
      },
    ],
  ]);
});
