/*
 * Checks how reward events are filtered, grouped and worded, and how the pipes cut the groups. The
 * events are built from a +50 check-in whose fields each case overrides, and the clock stands
 * still at NOW, because expiry and ages are measured from the current time.
 */
import { PunchhHistoryEvent } from '../../../core/models/punchh.model';
import { dayjs } from '../../../core/util/date';
import { inMonths } from '../../../punchh/loyalty-history-groups';
import { HistoryPaginationDonePipe, HistoryPaginationPipe } from './history-pagination';
import { HistoryGroup, expired, expiringSoon, isAboutZivar, isTransaction, linesOf, valueOf } from './reward-history';

const NOW = '2026-12-23T12:00:00Z';
const event = (data: object = {}) =>
  new PunchhHistoryEvent({ event_type: 'Checkin', event_value: '+50 Zivar', ...data });
const daysAgo = (days: number, data: object = {}) => event({ date: dayjs(NOW).subtract(days, 'day'), ...data });
const shown = (groups: HistoryGroup[]) =>
  groups.map(({ name, items }) => [name, ...items.map((entry) => valueOf(entry, 'available'))]);

beforeEach(() => void vi.useFakeTimers({ now: new Date(NOW) }));

// The balance of 120 is used up from the newest check-in back: 50 and 50 leave 20 for the one of
// 276 days, and nothing for the one of 300. The bonus doesn't count.
test('expiring points come from the check-ins in the balance, and only partly from the oldest', () => {
  const events = [daysAgo(10), daysAgo(40), daysAgo(276), daysAgo(300), daysAgo(5, { event_type: 'Bonus' })];
  expect(shown(expiringSoon(events, 120))).toEqual([
    ['', '+20'],
    ['November', '+50'],
    ['December', '+50'],
  ]);
  expect(expiringSoon(events, 120).map(({ orderButton }) => orderButton)).toEqual([true, false, false]);
  // The reduced value is set on a copy, so the given event keeps its own.
  expect(events[2].event_value).toBe('+50 Zivar');
  expect(expiringSoon(events, 0)).toEqual([]);
  // Exactly 275 days isn't yet soon, so the month stays as the name. The check-in of 370 days is
  // dropped although 50 of the balance remain.
  expect(shown(expiringSoon([daysAgo(275), daysAgo(370)], 100))).toEqual([['March', '+50']]);
});

// The two Aprils are of different years. The history keeps them apart because March lies between
// them, while the expired list merges them by name, and starts with April because it sorts the
// oldest first.
test('groups by month: the history keeps its order, expired points are merged', () => {
  const dates = ['2026-04-02', '2026-03-09', '2026-03-01', '2025-04-20'].map((date) => `${date}T12:00:00Z`);
  const events = dates.map((date) => event({ date, expired: true }));
  const isShown = (entry: PunchhHistoryEvent) => entry !== events[1];
  const count = ({ name, items }: HistoryGroup) => [name, items.length];
  expect(inMonths(events, { name: 'MMMM', isShown }).map(count)).toEqual([
    ['April', 1],
    ['March', 1],
    ['April', 1],
  ]);
  expect(expired(events).map(count)).toEqual([
    ['April', 2],
    ['March', 2],
  ]);
});

// The booleans are the expected results of isAboutZivar and isTransaction, in this order.
test.each([
  ['an item', { event_value: '1 Item' }, false, false],
  ['nothing earned', { event_value: '+0 Zivar' }, false, false],
  [
    'an expired reward',
    { event_type: 'Redemption', event_title: 'Rewards Redeemed', event_value: '(0)', description: 'Expired' },
    false,
    false,
  ],
  ['expired points', { event_type: 'ExpiryEvent', event_value: '(40)' }, true, false],
  ['a check-in', {}, true, true],
])('%s', (_, data, isAnywhere, isInHistory) => {
  expect([isAboutZivar(event(data)), isTransaction(event(data))]).toEqual([isAnywhere, isInHistory]);
});

// The expected lines leave out the date, which the test adds. The amount spent is the sixth word
// of the description, so the wording of the first case matters.
test.each([
  [
    { description: 'Earned 130 Zivar for spending $13.00 at Main Street', event_value: '+130 Zivar' },
    ['Main Street', 'You spent $13.00'],
    '+130',
  ],
  [
    {
      event_type: 'Redemption',
      event_title: 'Rewards Redeemed',
      event_value: '(150)',
      description: 'Maple-Salt Fries at Riverside',
    },
    ['Riverside', 'Zivar redeemed'],
    '-150',
  ],
  [
    { event_title: 'Pending Points', description: 'Waiting for your order at Main Street' },
    ['Main Street', 'Processing Zivar'],
    '+50',
  ],
  [
    { event_type: 'Bonus', description: 'Gift - Bonus for your birthday' },
    ['Bonus for your birthday', 'Bonus stars earned'],
    '+50',
  ],
])('describes an event: %o', (data, lines, value) => {
  const entry = event({ date: '2026-03-05T12:00:00', ...data });
  expect(linesOf(entry, 'transactions')).toEqual([...lines, 'March 5th, 2026']);
  expect(linesOf(entry, 'available')).toEqual(['Expiring on: March 5th, 2027']);
  expect(valueOf(entry, 'transactions')).toBe(value);
});

// A check-in's plus becomes a minus only in this tab, while the brackets of an expiry event become
// one in any tab.
test('expired points are negative', () => {
  expect(valueOf(event(), 'expired')).toBe('-50');
  expect(valueOf(event({ event_type: 'ExpiryEvent', event_value: '(40)' }), 'expired')).toBe('-40');
});

test('splits groups at the end of a page, and returns whether there is more', () => {
  // The empty group must vanish from the result. Page 1 has room for 4, 4 and 2 entries, and page
  // 2 for all 12.
  const groups = [4, 4, 0, 4].map((count) => ({ items: Array.from({ length: count }, (_, index) => index) }));
  const [cut, more] = [new HistoryPaginationPipe(), new HistoryPaginationDonePipe()];
  const sizes = (page?: number) => cut.transform(groups, page).map(({ items }) => items.length);
  expect([sizes(), sizes(2)]).toEqual([
    [4, 4, 2],
    [4, 4, 4],
  ]);
  // The 12 entries exceed 10, but neither 20 nor a page of exactly 12.
  expect([more.transform(groups), more.transform(groups, 2), more.transform(groups, 1, 12)]).toEqual([
    true,
    false,
    false,
  ]);
  expect([cut.transform(null), more.transform(null)]).toEqual([[], false]);
});
