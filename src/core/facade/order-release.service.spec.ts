import { TestBed } from '@angular/core/testing';
import { OloOrderingService } from '../api/olo-ordering.service';
import { Order } from '../models/order.model';
import { CoreEnvironment } from '../settings/core-environment';
import { dayjs } from '../util/date';
import { offline, refusal } from './facade-fixture';
import { OrderRelease } from './order-release.service';

const MINUTE = 60_000;
const order = (data: object = {}) =>
  new Order({ id: 'o1', status: 'Pending Manual Fire', timemode: 'asap', deliverymode: 'pickup', ...data });
const begun = order({ status: 'In Progress', success: true });

let answers: unknown[];
let sent: number;

/** Starts the app. The platform returns `answers` one after the other, then repeats the last one. */
function start(): OrderRelease {
  const submitManulFire = async () => {
    sent++;
    const answer = answers.length > 1 ? answers.shift() : answers[0];
    if (answer instanceof Order) return answer;
    throw answer;
  };
  TestBed.resetTestingModule();
  TestBed.configureTestingModule({ providers: [{ provide: OloOrderingService, useValue: { submitManulFire } }] });
  return TestBed.inject(OrderRelease);
}
const tenSeconds = () => vi.advanceTimersByTimeAsync(10_000);

beforeEach(() => {
  vi.useFakeTimers();
  sent = 0;
});

test.each<[string, unknown[], number, string | undefined]>([
  ['starts at once', [begun], 1, undefined],
  ['starts at the third attempt', [offline(), order({ success: false }), begun], 3, undefined],
  ['gets a cancelled order', [order({ status: 'Canceled', success: false })], 1, undefined],
  ['cannot be reached', [offline()], 3, 'tried'],
  ['does not know the order', [refusal(202, 'There is no such order.', 404)], 3, 'given up'],
])('a kitchen that %s', async (_, given, requests, missed) => {
  answers = given;
  const release = start();
  const released: Order[] = [];
  release.released.subscribe((answer) => {
    released.push(answer);
    // The reloaded list still contains the old state of the order.
    release.releaseLost([order({ timeplaced: dayjs() })], []);
  });
  release.releaseIfWantedNow(order());
  release.releaseIfWantedNow(order());
  await tenSeconds();
  expect([sent, release.missed()['o1'], released.length]).toEqual([requests, missed, missed ? 0 : 1]);
});

test.each<[string, () => unknown, string | undefined]>([
  ['a minute later', () => vi.advanceTimersByTimeAsync(MINUTE), undefined],
  ['after the connection is restored', () => window.dispatchEvent(new Event('online')), undefined],
  ['at the next start', start, undefined],
  ['at a start after more than an hour', () => vi.setSystemTime(Date.now() + 61 * MINUTE) && start(), 'given up'],
])('retries an order within an hour: %s', async (_, act, missed) => {
  answers = [offline()];
  start().releaseIfWantedNow(order());
  await tenSeconds();
  answers = [begun];
  await act();
  await tenSeconds();
  expect([sent, TestBed.inject(OrderRelease).missed()['o1']]).toEqual([missed ? 3 : 4, missed]);
  // The result is the same on the next day.
  vi.setSystemTime(Date.now() + 24 * 60 * MINUTE);
  const nextDay = start();
  await tenSeconds();
  expect([sent, nextDay.missed()['o1']]).toEqual([missed ? 3 : 4, missed]);
});

test.each([
  ['for now', {}, true, true],
  ['for later', { timemode: 'advance' }, false, false],
  ['that is delivered', { deliverymode: 'dispatch' }, true, false],
  ['for the drive-through', { deliverymode: 'drivethru' }, true, true],
])('whether the web site and the phone app start an order %s', async (_, data, ...waits) => {
  answers = [begun];
  for (const [index, isMobileApp] of [false, true].entries()) {
    sent = 0;
    CoreEnvironment.isMobileApp = isMobileApp;
    start().releaseIfWantedNow(order(data));
    await tenSeconds();
    expect(!!sent).toBe(waits[index]);
  }
});

test.each<[string, object, string[] | null, boolean]>([
  ['was placed within the last hour', {}, null, true],
  ['is new, although the device’s clock is wrong', { timeplaced: dayjs().subtract(3, 'hours') }, [], true],
  ['was already in the list', { timeplaced: dayjs().subtract(3, 'hours') }, ['o1'], false],
  ['waits for the guest to start it', { timemode: 'manualfire' }, [], false],
  ['has already started', { status: 'In Progress' }, [], false],
])('whether to start an order in a member’s list that %s', async (_, data, known, isReleased) => {
  answers = [begun];
  const release = start();
  const before = known?.map((id) => order({ id }));
  release.releaseLost(before ?? [], null);
  sent = 0;
  release.releaseLost([order({ timeplaced: dayjs(), ...data })], before);
  await tenSeconds();
  expect(!!sent).toBe(isReleased);
});

test('gives the order up if the phone was inactive between two attempts, and reports this once', async () => {
  answers = [offline()];
  const release = start();
  const givenUp: string[] = [];
  release.givenUp.subscribe((id) => givenUp.push(id));
  release.releaseIfWantedNow(order());
  await vi.advanceTimersByTimeAsync(0);
  answers = [begun];
  vi.setSystemTime(Date.now() + 10 * 60 * MINUTE);
  await tenSeconds();
  expect([sent, release.missed()['o1'], givenUp]).toEqual([1, 'given up', ['o1']]);
  start().givenUp.subscribe((id) => givenUp.push(id));
  await tenSeconds();
  expect(givenUp).toEqual(['o1']);
});
