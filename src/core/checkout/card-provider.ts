/** Who draws the fields for the card's number and its security code. */
export const CardProvider = {
  /** Gives aliases for the card; the order goes out as every other. */
  Proxy: 'PCI_PROXY',
  /** Sends the order itself, with the card that it holds. */
  OloCheckout: 'OLO_CHECKOUT_JS',
} as const;

export type CardField = 'cardNumber' | 'cvv';

/** How the hosted fields look: inside their frames none of our styles holds. */
export interface CardFieldLook {
  styles: Record<CardField, string>;
  placeholders: Record<CardField, string>;
}

/** The answer of the card proxy to the question whether the fields are filled in well. */
export interface CardCheck {
  hasErrors: boolean;
  fields: Record<CardField, { valid: boolean; length: number }>;
}

/** What the card proxy gives for a card. */
export interface PciProxyTransaction {
  transactionId?: string;
  result?: string;
  cardInfo?: Record<'brand' | 'issuer' | 'type' | 'distinction' | 'country', string> | null;
}

interface EventSource {
  on(event: string, action: (data: never) => void): void;
}

/** The global `Inline` of the card proxy's script. */
export interface InlineScript extends EventSource {
  initTokenize(
    merchantId: string,
    fields: Record<CardField, { placeholderElementId: string; inputType: string }>,
  ): void;
  setStyle(field: string, cssText: string): void;
  setPlaceholder(field: string, text: string): void;
  submit(): void;
}

/** A frame of the ordering platform's own card fields. */
export interface CheckoutFrame extends EventSource {
  initialize(options: {
    brandAccessId?: string;
    /** The id of the basket that it will send. */
    basketGuid: string;
    styles: CardFieldLook['styles'];
    cardNumber: { placeholder: string };
    cvv: { placeholder: string };
  }): void;
  submit(order: object): void;
}

/** What the outside scripts leave on the page. */
export interface CardScripts {
  Inline?: InlineScript;
  Olo?: { CheckoutFrame: new (elements: { cardElement: string; cvvElement: string }) => CheckoutFrame };
}

const listeners = new WeakMap<EventSource, Record<string, (data: never) => void>>();

/** The scripts take listeners and never give them back. So each event has one, the newest: none hears of a later card. */
export function listenTo<Data>(source: EventSource, event: string, action: (data: Data) => void): void {
  const actions = listeners.get(source) ?? {};
  listeners.set(source, actions);
  if (!actions[event]) source.on(event, (data) => actions[event](data));
  actions[event] = action;
}

/** A plain box. Screens of 568 pixels, the smallest phones, need a narrower one. */
export function plainCardFields(screenHeight: number): CardFieldLook {
  const width = screenHeight === 568 ? '90%' : '91%';
  const style = `width: ${width}; height: 42px; border: 1px solid; border-radius: 8px; font-family: sans-serif`;
  return {
    styles: { cardNumber: style, cvv: style },
    placeholders: { cardNumber: 'Credit Card Number*', cvv: 'CVV*' },
  };
}
