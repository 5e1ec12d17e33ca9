/** The operations by which a provider hears of events. */
export const ANALYTICS_OPERATIONS = [
  'addedToBasket',
  'removedFromBasket',
  'productClicked',
  'productImpressions',
  'productViewed',
  'checkoutClicked',
  'checkoutConversion',
  'confirmation',
  'orderCancelled',
  'pageViewed',
  'accountCreated',
  'accountLogin',
  'accountUpdated',
  'locationSearched',
  'storeViewed',
  'genericTrackingEvent',
  'cartViewed',
  'menuViewed',
  'discountAdded',
  'startOrder',
] as const;

/** Sends events to one analytics service outside. Each operation takes the event as it was reported. */
export type AnalyticsProvider = Record<(typeof ANALYTICS_OPERATIONS)[number], (event: never) => unknown> & {
  /** Stays false when the service cannot be used; the provider then hears of nothing. */
  readonly hasInitialized: boolean;
  initProvider(): Promise<boolean>;
};
