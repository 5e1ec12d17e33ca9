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

/** The app starts. The platform gives the answers one after another, and the last one from then on. */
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
  ['begins at once', [begun], 1, undefined],
  ['begins at the third try', [offline(), order({ success: false }), begun], 3, undefined],
  ['hears that it was cancelled', [order({ status: 'Canceled', success: false })], 1, undefined],
  ['cannot be told', [offline()], 3, 'tried'],
  ['will never know of it', [refusal(202, 'There is no such order.', 404)], 3, 'given up'],
])('a kitchen that %s', async (_, given, requests, missed) => {
  answers = given;
  const release = start();
  const released: Order[] = [];
  release.released.subscribe((answer) => {
    released.push(answer);
    // Her list is read anew, and still shows it as it was.
    release.findLost([order({ timeplaced: dayjs() })], []);
  });
  release.take(order());
  release.take(order());
  await tenSeconds();
  expect([sent, release.missed()['o1'], released.length]).toEqual([requests, missed, missed ? 0 : 1]);
});

test.each<[string, () => unknown, string | undefined]>([
  ['a minute later', () => vi.advanceTimersByTimeAsync(MINUTE), undefined],
  ['with the connection', () => window.dispatchEvent(new Event('online')), undefined],
  ['at the next start', start, undefined],
  ['at a start when nobody waits any longer', () => vi.setSystemTime(Date.now() + 61 * MINUTE) && start(), 'given up'],
])('an order that no kitchen knows is tried again %s', async (_, act, missed) => {
  answers = [offline()];
  start().take(order());
  await tenSeconds();
  answers = [begun];
  await act();
  await tenSeconds();
  expect([sent, TestBed.inject(OrderRelease).missed()['o1']]).toEqual([missed ? 3 : 4, missed]);
  // It was told once and for all, or is told as what it is on the next day, too.
  vi.setSystemTime(Date.now() + 24 * 60 * MINUTE);
  const nextDay = start();
  await tenSeconds();
  expect([sent, nextDay.missed()['o1']]).toEqual([missed ? 3 : 4, missed]);
});

test.each([
  ['at once', {}, true, true],
  ['later', { timemode: 'advance' }, false, false],
  ['at her door', { deliverymode: 'dispatch' }, true, false],
  ['in her car', { deliverymode: 'drivethru' }, true, true],
])('an order that is wanted %s waits for word of the web site, or of the phone app', async (_, data, ...waits) => {
  answers = [begun];
  for (const [index, isMobileApp] of [false, true].entries()) {
    sent = 0;
    CoreEnvironment.isMobileApp = isMobileApp;
    start().take(order(data));
    await tenSeconds();
    expect(!!sent).toBe(waits[index]);
  }
});

test.each<[string, object, string[] | null, boolean]>([
  ['is of this hour', {}, null, true],
  ['is new there, though her clock is fast', { timeplaced: dayjs().subtract(3, 'hours') }, [], true],
  ['was there before', { timeplaced: dayjs().subtract(3, 'hours') }, ['o1'], false],
  ['waits for her own word', { timemode: 'manualfire' }, [], false],
  ['has begun', { status: 'In Progress' }, [], false],
])("an order on a member's list that %s", async (_, data, known, isReleased) => {
  answers = [begun];
  const release = start();
  const before = known?.map((id) => order({ id }));
  release.findLost(before ?? [], null);
  sent = 0;
  release.findLost([order({ timeplaced: dayjs(), ...data })], before);
  await tenSeconds();
  expect(!!sent).toBe(isReleased);
});
