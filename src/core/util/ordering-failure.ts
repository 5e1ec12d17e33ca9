import { HttpErrorResponse } from '@angular/common/http';
import { connectionHelp } from './connection-help';
import { isProgrammingError, numberOf, textsOf } from './failure-texts';
import { Logger } from './logger.service';

const logger = new Logger('OrderingFailure');
const logged = new WeakSet<Error>();

interface OrderingFailure {
  num: number | null;
  message: string;
}

/** Numbers of the platform's refusals that the app handles specially. */
export const RefusalNumber = {
  SessionEnded: 101,
  NoSuchTime: 206,
  RewardLacksItems: 208,
  /** This basket's order was already submitted. */
  AlreadySent: 209,
  KitchenFull: 210,
  ItemSoldOut: 211,
  ItemNotAtThatTime: 212,
  RewardNotValid: 216,
  /** The restaurant is closed, or takes no online orders. */
  Closed: 218,
  SomeItemsSoldOut: 224,
  /** Not from the platform: the order can't be repeated completely. */
  ReorderLacksItems: 250,
  /** Not from the platform: the app has found the order of a sent basket. */
  OrderFound: 251,
} as const;

/** Numbers from here on are faults of the platform, not refusals. */
const FIRST_FAULT = 860;

const CODE = /^[A-Z\d]+(_[A-Z\d]+)+$/;
/** Whether guests can read the text. It must not be a code or an HTML page. */
const readable = (text: unknown): text is string =>
  typeof text === 'string' && /^\s*[^\s<]/.test(text) && !CODE.test(text);

/**
 * Reads any failure: a failed request, its body, a text, or a list of refused lines, of which only the first is read.
 * Prefers the number and text of the inner `error`. There is always a text, if necessary `otherwise`. The text of a
 * programming error is logged, and never returned.
 */
export function orderingFailure(failures: unknown, otherwise?: string): OrderingFailure {
  const [failure] = [failures].flat();
  if (isProgrammingError(failure)) logOnce(failure);
  const texts = hasTechnicalText(failure) ? [] : textsOf(failure);
  return {
    num: numberOf(failure),
    message: texts.find(readable) ?? otherwise ?? usualText(failure),
  };
}

/**
 * Whether the response is a text that isn't for guests, because it is from a server in front of the platform, or about a
 * server error. The platform's refusals are JSON, which can also be a single text.
 */
export function hasTechnicalText(failure: unknown): boolean {
  if (!(failure instanceof HttpErrorResponse) || typeof failure.error !== 'string') return false;
  return failure.status >= 500 || !failure.headers.get('content-type')?.includes('json');
}

/** Whether a request was refused. Without a response, or after a server error, it may have succeeded. */
export function isRefusal(failure: unknown): boolean {
  if (failure instanceof HttpErrorResponse) {
    return failure.status >= 400 && failure.status < 500 && failure.status !== 408;
  }
  // External card fields submit the order themselves, and report the platform's number.
  const { code } = (failure ?? {}) as { code?: number | string };
  return Number(code) < FIRST_FAULT;
}

/** Whether a request has no response, usually because the connection is lost. */
export function isWithoutResponse(failure: unknown): boolean {
  return (failure as { status?: unknown } | null | undefined)?.status === 0;
}

/** Whether the platform refuses a basket because it is an order. */
export function isAlreadySent(failure: unknown): boolean {
  return orderingFailure(failure).num === RefusalNumber.AlreadySent;
}

/** Whether a failure, or only its body, has the number of a refusal. Faults of the platform have numbers, too. */
export function hasRefusalNumber(failure: unknown): boolean {
  const { num } = orderingFailure(failure);
  return num !== null && num < FIRST_FAULT;
}

/** Whether a request was blocked before it reached the platform, by the bot check or the rate limit. */
export function isBlocked(failure: unknown): boolean {
  return failure instanceof HttpErrorResponse && [403, 429].includes(failure.status);
}

function usualText(failure: unknown): string {
  return isWithoutResponse(failure) ? connectionHelp() : 'Something went wrong';
}

/** Several callers read the same failure. */
function logOnce(failure: Error): void {
  if (logged.has(failure)) return;
  logged.add(failure);
  logger.error('A failure without a text for guests', failure);
}
