import { Refusal } from '../ground/errors';

const refused = (num: number, message: string) => () => Refusal.ordering(num, message);

/** Refusals of a payment. */
export const REFUSED = {
  order: refused(202, 'Unable to create order'),
  phone: refused(202, 'A valid phone number is required to place this order.'),
  cardNumber: refused(202, 'Invalid tender. The credit card number is not valid.'),
  securityCode: refused(202, 'The CVV is not valid.'),
  expired: refused(202, 'Credit card has expired.'),
  savedExpired: refused(202, 'Your saved credit card has expired.'),
  expiredAtBank: refused(200, 'Your credit card has expired'),
  transaction: refused(200, 'Unsuccessful Payment Transaction'),
  kindOfCard: refused(200, 'Credit Card not supported by this location'),
  payment: refused(200, 'Please check your payment information and try again.'),
};

/** The result of a card payment, by the last four digits. "0203" causes error 203, and so on. */
export interface CardOutcome {
  refusal?: () => Refusal;
  /** the order is made, but the response is lost */
  drops?: boolean;
  /** milliseconds until the response, after the order is made */
  slow?: number;
}

export const CARD_OUTCOMES: Record<string, CardOutcome> = {
  9001: { refusal: REFUSED.order },
  9002: { refusal: REFUSED.phone },
  9003: { refusal: REFUSED.cardNumber },
  9004: { refusal: REFUSED.securityCode },
  9005: { refusal: REFUSED.expired },
  9006: { refusal: REFUSED.savedExpired },
  9011: { refusal: REFUSED.expiredAtBank },
  9012: { refusal: REFUSED.transaction },
  9013: { refusal: REFUSED.kindOfCard },
  9014: { refusal: REFUSED.payment },
  9020: { drops: true },
  9021: { slow: 20_000 },
};
