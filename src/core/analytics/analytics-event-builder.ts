import type { EventState, ReportName } from '../state/event-state';

/** What an analytics service hears of: the reports, of which `checkout` has a name of its own here. */
export type AnalyticsOperation = Exclude<ReportName, 'checkout'> | 'checkoutConversion' | 'confirmation';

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
