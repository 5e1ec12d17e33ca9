import type { EventState, ReportName } from '../state/event-state';

/** The names of the reports to an analytics service, where `checkout` is split into two. */
export type AnalyticsOperation = Exclude<ReportName, 'checkout'> | 'checkoutConversion' | 'confirmation';

/** The data of each operation's report. */
export type ReportOf<Name extends AnalyticsOperation> = NonNullable<
  EventState[Name extends 'checkoutConversion' | 'confirmation' ? 'checkout' : Name & keyof EventState]
>;

export type Params = Record<string, unknown>;

/** An event with its parameters. `ecommerce` may contain those about products and prices. */
export interface NamedEvent {
  name?: string;
  params: Params & { ecommerce?: Params };
}

/** An event for the tag manager: one object, with its name in `event`. */
export type LayerEvent = Params & { event?: string };

export type BuiltEvent = NamedEvent | LayerEvent;

/** Converts each report to an event of an analytics service. Returns `undefined` if nothing is to be sent. */
export type AnalyticsEventBuilder = {
  [Name in AnalyticsOperation]: (report: ReportOf<Name>) => BuiltEvent | undefined;
};
