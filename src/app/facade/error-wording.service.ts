import { Injectable, inject } from '@angular/core';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { RefusalNumber, orderingFailure } from '../../core/util/ordering-failure';
import { Environment } from '../settings/environment';

/** Part of the platform's message about a reward that doesn't apply to the basket. */
export const INVALID_REWARD = 'reward is not valid';

const INSERT = '{{INSERT}}';
const DEFAULT_INSERT = 'An item is currently unavailable.';
const SOLD_OUT =
  "We're sorry, one or more items in your cart are not currently available. Please modify your order to continue.";
const NO_ORDERS =
  "We're sorry, this restaurant is not accepting orders right now. Please select another location, or try again later.";
const NO_SUCH_TIME = 'The requested pick up time is no longer available. Please select a later time.';
const OUR_FAULT = "It's not you, it's us. We're having trouble processing this request. Please try again.";
/** After a lost response, the app can't find a guest's order, and so can't start it. */
const SENT_AT_KIOSK = 'Your order has been placed. Please ask for it at the counter, so that the kitchen can begin.';
/** For a member, the app finds the order in their list and starts it. */
const SENT_BY_MEMBER = 'Your order has been placed. Please ask for its number at the counter.';

/** The texts by the platform's number. 203 and 205 are refused cards. */
const olo_errors: Readonly<Record<number, string | undefined>> = {
  200: "Oops! We're having trouble applying this offer. Please make sure your bag contains all required items.",
  201: "We're sorry, this coupon code is no longer valid.",
  203: 'Credit Card Declined: Please confirm information and try again or use another method of payment.',
  205: 'Credit Card Declined: CVV not recognized. Please correct and try again.',
  206: NO_SUCH_TIME,
  208: "We're having trouble applying this Reward. Please make sure your bag contains all required items.",
  209: 'Your order has been successfully submitted. Please check your email for pickup instructions.',
  210: NO_SUCH_TIME,
  211: `We're sorry, ${INSERT} Please select another delicious item to continue.`,
  212: `We're sorry, ${INSERT}. Please select a new pick up time, or try another delicious item.`,
  213: SOLD_OUT,
  216: "We're having trouble applying this Reward. Please select another, or try again later.",
  217: NO_ORDERS,
  218: NO_ORDERS,
  219: NO_ORDERS,
  220: SOLD_OUT,
  221: "We're sorry, this restaurant is not able to accept this coupon code. Please select another location or apply another offer.",
  222: SOLD_OUT,
  223: SOLD_OUT,
  224: SOLD_OUT,
  225: NO_ORDERS,
  860: OUR_FAULT,
};

/**
 * Messages with the number 200 that have their own text for guests. Without a text, the message itself is shown. Most are
 * about refused cards.
 */
const SPECIAL_REFUSALS: [phrase: string, text?: string][] = [
  [
    'Only orders above $10.00',
    'A minimum order of $10 is needed for all deliveries. Please add additional items to your order or switch to restaurant pick up to proceed.',
  ],
  ['Your credit card has expired'],
  ['Unsuccessful Payment Transaction', 'Unsuccessful Payment Transaction.'],
  ['Credit Card not supported by this location', 'Credit Card type not supported at this location.'],
  [
    'check your payment information and try again',
    'We are currently unable to process your order. Please check your payment information and try again or try a different payment method.',
  ],
];

/** Returns the brand's texts for refusals of the ordering platform. */
@Injectable({ providedIn: 'root' })
export class ErrorWordingService {
  private readonly state = inject(AppStateSelectors).now;

  /** Returns the guest's text for a number and its message; empty only if both have none. */
  getErrorMessage(num?: number | null, message?: string | null): string {
    const isSent = num === RefusalNumber.AlreadySent || num === RefusalNumber.OrderFound;
    const text = isSent && Environment.isKiosk ? this.kioskText() : olo_errors[num ?? NaN];
    if (text === undefined) return message?.toLowerCase().includes('https://') ? OUR_FAULT : (message ?? '');
    if (num === 200 && message) {
      const special = specialRefusal(message);
      return special ? (special[1] ?? message) : text;
    }
    // The text for 212 has its own full stop, so insert only the first sentence without it.
    const insert = message || DEFAULT_INSERT;
    return text.replace(INSERT, () => (num === 212 ? insert.split('.')[0] : insert));
  }

  /** Whether the platform refuses the order's reward or offer, and nothing else. */
  isAboutOffer(failure: unknown): boolean {
    const { num, message } = orderingFailure(failure);
    if (num === 200) return !specialRefusal(message);
    const isRefused = num === RefusalNumber.RewardLacksItems || num === RefusalNumber.RewardNotValid;
    return isRefused || message.includes(INVALID_REWARD);
  }

  private kioskText(): string {
    return this.state().authentication ? SENT_BY_MEMBER : SENT_AT_KIOSK;
  }
}

function specialRefusal(message: string) {
  return SPECIAL_REFUSALS.find(([phrase]) => message.includes(phrase));
}
