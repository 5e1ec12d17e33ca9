import { PunchhHistoryEvent } from '../core/models/punchh.model';

/** One month of what has happened to the member's points. */
export interface LoyaltyHistoryGroup {
  name: string;
  items: PunchhHistoryEvent[];
}

export interface MonthRules {
  /** How Day.js writes the name of a month. */
  name: string;
  isShown(event: PunchhHistoryEvent): boolean;
}

/** Cuts the events into months, in the order in which they come. A hidden event still opens or continues its month. */
export function inMonths(events: PunchhHistoryEvent[], { name: format, isShown }: MonthRules): LoyaltyHistoryGroup[] {
  const groups: LoyaltyHistoryGroup[] = [];
  for (const event of events) {
    const name = event.date?.format(format) ?? '';
    if (groups.at(-1)?.name !== name) groups.push({ name, items: [] });
    if (isShown(event)) groups.at(-1)!.items.push(event);
  }
  return groups;
}
