import { LoyaltyTransactionType } from '../../../core/models/loyalty-transaction';
import { PunchhHistoryEvent } from '../../../core/models/punchh.model';
import { nowAt } from '../../../core/util/date';
import { LoyaltyHistoryGroup } from '../../../punchh/loyalty-history-groups';

export type HistoryTab = 'transactions' | 'available' | 'expired';

export interface HistoryGroup extends LoyaltyHistoryGroup {
  /** Whether to show an order button, because the points expire soon. */
  orderButton?: boolean;
}

/** Zivar last a year. After this age, they expire soon. */
const DAYS_UNTIL_SOON = 275;
const DAY = 'MMMM Do, YYYY';

/**
 * Whether the history may show the event. Excludes items, rewards that are expired or still available, and earnings of
 * 0 Zivar, but not the use of a free offer.
 */
export function isAboutZivar(event: PunchhHistoryEvent): boolean {
  const { event_value: value, event_title: title, event_type: type, description } = event;
  if (value.includes('Item')) return false;
  const isUsedUpReward = title === 'Rewards Redeemed' && type === LoyaltyTransactionType.REDEMPTION;
  if (!value && isUsedUpReward && /Expired|Available/.test(description)) return false;
  return firstWord(isExpiry(event) ? value : event.event_value_points).replace(/[+-]/g, '') !== '0';
}

/** Excludes expired points, which have their own tab. */
export function isTransaction(event: PunchhHistoryEvent): boolean {
  return isAboutZivar(event) && event.event_title !== 'Points Expired' && !isExpiry(event);
}

/**
 * Returns the check-ins that are still in the balance, oldest first. Only a part of the oldest may be left. Excludes
 * check-ins older than a year, even if a bonus makes the balance larger than the sum.
 */
export function expiringSoon(events: PunchhHistoryEvent[], balance: number): HistoryGroup[] {
  let rest = balance;
  const left: PunchhHistoryEvent[] = [];
  const isOver = ({ date }: PunchhHistoryEvent) => !!date?.add(1, 'year').isBefore(nowAt());
  const checkIns = events.filter(
    (event) => isAboutZivar(event) && event.event_type === LoyaltyTransactionType.CHECKIN && !isOver(event),
  );
  for (const event of byDate(checkIns).reverse()) {
    const points = parseFloat(firstWord(event.event_value_points));
    if (rest <= 0 || Number.isNaN(points)) continue;
    left.unshift(points <= rest ? event : withValue(event, `+${rest}`));
    rest -= points;
  }
  const isDue = ({ date }: PunchhHistoryEvent) => nowAt().diff(date, 'day') > DAYS_UNTIL_SOON;
  return joined(left, (event) => (isDue(event) ? '' : monthOf(event))).map((group) => ({
    ...group,
    orderButton: !group.name,
  }));
}

export function expired(events: PunchhHistoryEvent[]): HistoryGroup[] {
  return joined(byDate(events.filter((event) => event.expired && isAboutZivar(event))), monthOf);
}

/** Returns the lines of a row. The last one is the date. */
export function linesOf(event: PunchhHistoryEvent, tab: HistoryTab): string[] {
  const { date } = event;
  if (tab === 'available') return [`Expiring on: ${date?.add(1, 'year').format(DAY) ?? ''}`];
  return [...(tab === 'transactions' ? descriptionLines(event) : []), date?.format(DAY) ?? ''];
}

/** Returns the points of a row, such as "+130". */
export function valueOf(event: PunchhHistoryEvent, tab: HistoryTab): string {
  const value = isExpiry(event)
    ? `-${event.event_value.replace('(', '').replace(')', '')}`
    : firstWord(event.event_value_points);
  return tab === 'expired' ? value.replace('+', '-') : value;
}

function descriptionLines({ event_title: title, event_type: type, description }: PunchhHistoryEvent): string[] {
  const isBonus = description.includes('Bonus');
  const isPending = title.includes('Pending');
  const isPurchase = !title.includes('Redeemed') && !isPending && !isBonus;
  // "Earned 130 Zivar for spending $13.00 at Main Street"
  const spent = isPurchase && description.split(' ')[5];
  return [
    description.split(' - ')[1],
    description.split(' at ')[1],
    spent && `You spent ${spent}`,
    isPending && 'Processing Zivar',
    type === LoyaltyTransactionType.REDEMPTION && 'Zivar redeemed',
    (isBonus || type.includes('Bonus')) && 'Bonus stars earned',
  ].filter((line) => !!line) as string[];
}

const isExpiry = ({ event_type }: PunchhHistoryEvent) => event_type === 'ExpiryEvent';
const firstWord = (text: string) => text.split(' ')[0];
const monthOf = ({ date }: PunchhHistoryEvent) => date?.format('MMMM') ?? '';

function byDate(events: PunchhHistoryEvent[]): PunchhHistoryEvent[] {
  return [...events].sort((one, other) => (one.date?.valueOf() ?? 0) - (other.date?.valueOf() ?? 0));
}

function withValue(event: PunchhHistoryEvent, event_value: string): PunchhHistoryEvent {
  return Object.assign(new PunchhHistoryEvent(event), { event_value });
}

/** Groups are in the order of their first event. */
function joined(events: PunchhHistoryEvent[], nameOf: (event: PunchhHistoryEvent) => string): HistoryGroup[] {
  const groups = new Map<string, PunchhHistoryEvent[]>();
  for (const event of events) groups.set(nameOf(event), [...(groups.get(nameOf(event)) ?? []), event]);
  return [...groups].map(([name, items]) => ({ name, items }));
}
