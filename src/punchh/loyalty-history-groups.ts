import { PunchhHistoryEvent } from '../core/models/punchh.model';

/** Loyalty events with a heading, usually their month. */
export interface LoyaltyHistoryGroup {
  name: string;
  items: PunchhHistoryEvent[];
}

export interface MonthRules {
  /** Day.js format of the month's name. */
  name: string;
  isShown(event: PunchhHistoryEvent): boolean;
}

/** Groups events by month, without sorting them. A month with only hidden events still gets a group. */
export function inMonths(events: PunchhHistoryEvent[], { name: format, isShown }: MonthRules): LoyaltyHistoryGroup[] {
  const groups: LoyaltyHistoryGroup[] = [];
  for (const event of events) {
    const name = event.date?.format(format) ?? '';
    if (groups.at(-1)?.name !== name) groups.push({ name, items: [] });
    if (isShown(event)) groups.at(-1)!.items.push(event);
  }
  return groups;
}
