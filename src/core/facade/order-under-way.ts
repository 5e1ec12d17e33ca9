import { SECOND, within } from '../util/within';

/** The name of the lock that a tab holds as long as its order has no answer. */
const ORDERING = 'gorvel-ordering';

const LONGEST_ORDER = 90 * SECOND;

/** Lets all tabs know that an order waits for its answer. */
export function markOrder(answer: Promise<unknown>): void {
  void locks()
    ?.request(ORDERING, { mode: 'shared' }, () => answer)
    .catch(() => undefined);
}

/** Waits until no order is under way any more, in whichever tab, and tells whether one was. */
export async function waitForOrder(): Promise<boolean> {
  const look = locks()?.request(ORDERING, { ifAvailable: true }, (lock) => !!lock);
  // A browser that forbids storage forbids locks, too.
  const isFree = await look?.catch(() => true);
  if (isFree !== false) return false;
  const answered = locks()!.request(ORDERING, () => undefined);
  await within(LONGEST_ORDER, answered).catch(() => undefined);
  return true;
}

/** Older browsers have none, nor have sites without encryption. */
function locks(): LockManager | undefined {
  return (navigator as Partial<Navigator>).locks;
}
