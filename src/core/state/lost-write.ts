import { KeptState, parseKept } from './kept-state';
import { sessionOf } from './member';

/** How many writes a stored state lists at most. */
export const LISTED_WRITES = 20;

/**
 * Returns `stored` with the changes of `lost`, a write of one tab that another tab has overwritten. Returns `undefined`
 * if `stored` contains this write, or if no text of `known` is common to both, so that their changes can't be compared.
 * `known` begins with the newest text.
 */
export function withLost(stored: KeptState, lost: KeptState, known: string[]): KeptState | undefined {
  if (contains(stored, lost)) return undefined;
  const common = known.map(parseKept).find((state) => contains(stored, state) && contains(lost, state));
  if (!common) return undefined;
  const { writes = [] } = lost;
  const newWrites = writes.slice(writes.indexOf(common.writes!.at(-1)!) + 1);
  return { ...bothChanges(common, lost, stored), writes: [...stored.writes!, ...newWrites] };
}

/** Returns `next` with the history of `stored`, which it replaces. */
export function withHistory(next: KeptState, stored: KeptState | null): KeptState {
  const { writes, sessions } = stored ?? {};
  const isSameMember = memberOf(next) === (stored && memberOf(stored));
  return { ...next, writes, sessions: isSameMember ? sessions : (sessions ?? 0) + 1 };
}

function contains({ writes }: KeptState, part: KeptState): boolean {
  const id = part.writes?.at(-1);
  return !!id && !!writes?.includes(id);
}

/** Merges simultaneous changes of two tabs to the same state. If both have changed a field, `present` wins. */
function bothChanges(before: KeptState, lost: KeptState, present: KeptState): KeptState {
  const { sessions = 0 } = present;
  const { sessions: others = 0 } = lost;
  // Use only the state of the tab with the latest sign-in or sign-out.
  if (others > sessions) return lost;
  if (others < sessions || memberOf(lost) !== memberOf(present)) return present;
  return {
    ...present,
    appState: { ...present.appState, ...lostFields(before.appState, lost.appState, present.appState) },
    localAppState: {
      ...present.localAppState,
      ...lostFields(before.localAppState, lost.localAppState, present.localAppState),
    },
  };
}

function lostFields<T extends object>(before: T, lost: T, present: T): Partial<T> {
  const isAsBefore = (field: keyof T) => JSON.stringify(present[field]) === JSON.stringify(before[field]);
  const fields = (Object.keys(lost) as (keyof T)[]).filter(isAsBefore);
  return Object.fromEntries(fields.map((field) => [field, lost[field]])) as Partial<T>;
}

function memberOf({ appState }: KeptState): string | null {
  return sessionOf(appState).member;
}
