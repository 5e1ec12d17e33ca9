/** Providers of the fields for the card's number and its security code. */
export const CardProvider = {
  /** Stores the card. The app gets aliases for it, and sends the order as usual. */
  Proxy: 'PCI_PROXY',
  /** Sends the order itself, together with the card. */
  OloCheckout: 'OLO_CHECKOUT_JS',
} as const;

export type CardField = 'cardNumber' | 'cvv';

/** The look of the hosted fields, because the app's own styles don't apply inside their frames. */
export interface CardFieldLook {
  styles: Record<CardField, string>;
  placeholders: Record<CardField, string>;
}

/** The card proxy's result after checking the fields. */
export interface CardCheck {
  hasErrors: boolean;
  fields: Record<CardField, { valid: boolean; length: number }>;
}

/** The card proxy's result for a valid card. */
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
    /** The id of the basket that the frame will order. */
    basketGuid: string;
    styles: CardFieldLook['styles'];
    cardNumber: { placeholder: string };
    cvv: { placeholder: string };
  }): void;
  submit(order: object): void;
}

/** Global variables of the providers' scripts. */
export interface CardScripts {
  Inline?: InlineScript;
  Olo?: { CheckoutFrame: new (elements: { cardElement: string; cvvElement: string }) => CheckoutFrame };
}

const listeners = new WeakMap<EventSource, Record<string, (data: never) => void>>();

/** Sets the only listener for an event. Otherwise those of earlier attempts would get later events, too. */
export function listenTo<Data>(source: EventSource, event: string, action: (data: Data) => void): void {
  const actions = listeners.get(source) ?? {};
  listeners.set(source, actions);
  if (!actions[event]) source.on(event, (data) => actions[event](data));
  actions[event] = action;
}

/** Returns a plain style, with a slightly narrower field for screens that are 568 pixels high. */
export function plainCardFields(screenHeight: number): CardFieldLook {
  const width = screenHeight === 568 ? '90%' : '91%';
  const style = `width: ${width}; height: 42px; border: 1px solid; border-radius: 8px; font-family: sans-serif`;
  return {
    styles: { cardNumber: style, cvv: style },
    placeholders: { cardNumber: 'Credit Card Number*', cvv: 'CVV*' },
  };
}
