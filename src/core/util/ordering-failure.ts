import { HttpErrorResponse } from '@angular/common/http';
import { connectionHelp } from './connection-help';

/** The number and the text of a failure of the ordering platform. */
interface OrderingFailure {
  num: number | null;
  message: string;
}

interface Refusal {
  name?: unknown;
  num?: unknown;
  status?: unknown;
  message?: unknown;
  errorMessage?: unknown;
  error?: Level | Level[] | null;
  errors?: Faults | Entry[] | null;
  unauthorized?: unknown;
}
/** The faults of an account or a receipt, by the field that they are about. */
type Faults = Partial<Record<'base' | 'email' | 'unauthorized', unknown>>;
type Entry = { message?: unknown; detail?: unknown } | null;
type Level = Refusal | string;

/** The platform's numbers of refusals that the app answers with more than words. */
export const RefusalNumber = {
  SessionEnded: 101,
  NoSuchTime: 206,
  RewardLacksItems: 208,
  /** The order of this basket is on its way already. */
  AlreadySent: 209,
  KitchenFull: 210,
  ItemSoldOut: 211,
  ItemNotAtThatTime: 212,
  RewardNotValid: 216,
  /** The restaurant is closed at the time of the order. */
  Closed: 218,
  SomeItemsSoldOut: 224,
  /** Our own, for an order that can't be repeated as it was. */
  ReorderLacksItems: 250,
} as const;

/** From this number on the platform tells of a fault of its own. */
const FIRST_FAULT = 860;

const CODE = /^[A-Z\d]+(_[A-Z\d]+)+$/;
/** Codes are not for people, nor are the texts of a server that answers with a page instead of a record. */
const readable = (text: unknown): text is string =>
  typeof text === 'string' && /^\s*[^\s<]/.test(text) && !CODE.test(text) && !/^error code/i.test(text);

/**
 * Reads a failure in whatever form it comes: the failed request, its body, a text, or a list of refused lines, of which the
 * first one speaks. Number and text may sit in the inner `error` or beside it; the inner ones count first. There is always a
 * text, if need be the given one.
 */
export function orderingFailure(failures: unknown, otherwise?: string): OrderingFailure {
  const [failure] = [failures].flat();
  const nums = levelsOf(failure).map((level) => (level as Refusal).num);
  return {
    num: nums.find((num) => typeof num === 'number') ?? null,
    message: textsOf(failure).find(readable) ?? otherwise ?? usualText(failure),
  };
}

/** Whether the platform has said no. A server that failed, or none that answered, may have done what it was asked for. */
export function isRefusal(failure: unknown): boolean {
  if (failure instanceof HttpErrorResponse) {
    return failure.status >= 400 && failure.status < 500 && failure.status !== 408;
  }
  // Outside card fields that send the order themselves tell the platform's number.
  const { code } = (failure ?? {}) as { code?: number | string };
  return Number(code) < FIRST_FAULT;
}

/** All that a failure says, for people or not, the best place first. */
export function textsOf(failure: unknown): unknown[] {
  const levels = levelsOf(failure);
  const records = levels.filter((level) => typeof level === 'object');
  return [
    // The text of a failed request itself names an address.
    ...records
      .filter(({ name }) => name !== 'HttpErrorResponse' && name !== 'SyntaxError')
      .flatMap(({ message, errorMessage }) => [message, errorMessage]),
    ...levels.filter((level) => typeof level === 'string'),
    ...records.flatMap(({ errors, unauthorized }) => [...listed(errors), unauthorized].flat()),
  ];
}

function listed(errors: Refusal['errors']): unknown[] {
  if (Array.isArray(errors)) return errors.flatMap((entry) => [entry?.message, entry?.detail]);
  return [errors?.base, errors?.email, errors?.unauthorized];
}

/** From the innermost record out. What a broken server says in place of a record is left out. */
export function levelsOf(failure: unknown): Level[] {
  const top = failure as Refusal | null | undefined;
  const isBroken = typeof top?.error === 'string' && Number(top.status) >= 500;
  const body = isBroken ? null : (top?.error as Refusal | null | undefined);
  return [body?.error, body, top].flat().filter((level): level is Level => level != null);
}

/** A request without any answer has the status 0. */
function usualText(failure: unknown): string {
  const isAnswered = (failure as Refusal | null | undefined)?.status !== 0;
  return isAnswered ? 'Something went wrong' : connectionHelp();
}
