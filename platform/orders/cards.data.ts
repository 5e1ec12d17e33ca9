/** What becomes of a card, by its last four digits. Those of 0 and a number of the ordering form answer that number. */
export interface CardOutcome {
  num?: number;
  message?: string;
  /** the order is made, and the connection ends without an answer */
  drops?: boolean;
  /** the order is made, and the answer takes so many milliseconds */
  slow?: number;
}

export const CARD_OUTCOMES: Record<string, CardOutcome> = {
  9001: { num: 202, message: 'Unable to create order' },
  9002: { num: 202, message: 'A valid phone number is required to place this order.' },
  9003: { num: 202, message: 'Invalid tender. The credit card number is not valid.' },
  9004: { num: 202, message: 'The CVV is not valid.' },
  9005: { num: 202, message: 'Credit card has expired.' },
  9006: { num: 202, message: 'Your saved credit card has expired.' },
  9011: { num: 200, message: 'Your credit card has expired' },
  9012: { num: 200, message: 'Unsuccessful Payment Transaction' },
  9013: { num: 200, message: 'Credit Card not supported by this location' },
  9014: { num: 200, message: 'Please check your payment information and try again.' },
  9020: { drops: true },
  9021: { slow: 20_000 },
};
