import type { EventState } from '../state/event-state';

/** What is reported to the analytics services. */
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

export type AnalyticsOperation = (typeof ANALYTICS_OPERATIONS)[number];

/** What a page reports through each operation. */
export type ReportOf<Name extends AnalyticsOperation> = NonNullable<
  EventState[Name extends 'checkoutConversion' | 'confirmation' ? 'checkout' : Name & keyof EventState]
>;

export type Params = Record<string, unknown>;

/** An event with its parameters; those of a shop event stand in a block of their own. */
export interface NamedEvent {
  name?: string;
  params: Params & { ecommerce?: Params };
}

/** As the tag manager takes it: one flat record, of which `event` is the name. */
export type LayerEvent = Params & { event?: string };

export type BuiltEvent = NamedEvent | LayerEvent;

/** Gives each report the form of one analytics service. What it answers nothing to is not sent. */
export type AnalyticsEventBuilder = {
  [Name in AnalyticsOperation]: (report: ReportOf<Name>) => BuiltEvent | undefined;
};
