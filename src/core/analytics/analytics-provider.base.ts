import { OrderOrigin } from '../models/order-origin';
import type { Report } from '../state/event-state-actions.service';
import {
  AccountCreatedEvent,
  AccountUpdatedEvent,
  AddedToBasketEvent,
  GenericTrackingEvent,
  StartOrderEvent,
} from '../state/event.models';
import { Logger } from '../util/logger.service';
import type { AnalyticsEventBuilder, AnalyticsOperation, BuiltEvent, ReportOf } from './analytics-event-builder';

/** Options for the start of a provider. */
export interface ProviderStart {
  /** Whether to start the provider even if the settings disable it. */
  force?: boolean;
  builder?: AnalyticsEventBuilder;
}

/** The fields of the profile with a member's consents, and the events that report them. */
const OPT_INS = { loyaltyId: 'optin_loyalty', emailOptIn: 'optin_email', pushOptIn: 'optin_push' };
type OptIn = keyof typeof OPT_INS;

/** Converts reports with its event builder, and sends the events to an analytics service. */
export abstract class AnalyticsProviderBase {
  initialized = false;
  eventBuilder?: AnalyticsEventBuilder;
  private readonly reportLogger = new Logger('AnalyticsProvider');

  /** Resolves with whether the service is available. */
  abstract initProvider(start?: ProviderStart): Promise<boolean>;

  /** Sends a built event, if there is one. */
  abstract logEvent(event?: BuiltEvent): void | Promise<void>;

  hasInitialized(): boolean {
    return this.initialized;
  }

  /** Passes the report to the operation with its name. */
  takeReport({ name, event }: Report): void {
    (this[name === 'checkout' ? 'checkoutConversion' : name] as (event: unknown) => void)(event);
  }

  addedToBasket(events: ReportOf<'addedToBasket'>): void {
    this.report('addedToBasket', events);
  }

  removedFromBasket(events: ReportOf<'removedFromBasket'>): void {
    this.report('removedFromBasket', events);
  }

  productClicked(event: ReportOf<'productClicked'>): void {
    this.report('productClicked', event);
  }

  productImpressions(events: ReportOf<'productImpressions'>): void {
    this.report('productImpressions', events);
  }

  productViewed(event: ReportOf<'productViewed'>): void {
    this.report('productViewed', event);
  }

  checkoutClicked(event: ReportOf<'checkoutClicked'>): void {
    this.report('checkoutClicked', event);
  }

  checkoutConversion(event: ReportOf<'checkoutConversion'>): void {
    this.report('checkoutConversion', event);
  }

  confirmation(event: ReportOf<'confirmation'>): void {
    this.report('confirmation', event);
  }

  orderCancelled(event: ReportOf<'orderCancelled'>): void {
    this.report('orderCancelled', event);
  }

  pageViewed(event: ReportOf<'pageViewed'>): void {
    this.report('pageViewed', event);
  }

  optInEvent(event_name: string, location?: string): void {
    const optin_date = new Date().toISOString().slice(0, 10);
    const optin_location = location || window.location.pathname || 'unknown';
    this.genericTrackingEvent(new GenericTrackingEvent({ event_name, params: { optin_date, optin_location } }));
  }

  accountCreated(event: AccountCreatedEvent): void {
    this.reportOptIns(event, ['loyaltyId', 'emailOptIn', 'pushOptIn'], 'signup');
    this.report('accountCreated', event);
  }

  accountLogin(event: ReportOf<'accountLogin'>): void {
    this.report('accountLogin', event);
  }

  /** `event.profile` contains only changes, so an unchanged consent isn't reported again. */
  accountUpdated(event: AccountUpdatedEvent): void {
    this.reportOptIns(event, ['emailOptIn', 'pushOptIn'], 'profile');
    this.report('accountUpdated', event);
  }

  locationSearched(event: ReportOf<'locationSearched'>): void {
    this.report('locationSearched', event);
  }

  storeViewed(event: ReportOf<'storeViewed'>): void {
    this.report('storeViewed', event);
  }

  genericTrackingEvent(event: GenericTrackingEvent): void {
    this.report('genericTrackingEvent', event);
  }

  cartViewed(event: ReportOf<'cartViewed'>): void {
    this.report('cartViewed', event);
  }

  menuViewed(event: ReportOf<'menuViewed'>): void {
    this.report('menuViewed', event);
  }

  discountAdded(event: ReportOf<'discountAdded'>): void {
    this.report('discountAdded', event);
  }

  /** A repeated order adds its products to the bag immediately, so report them, too. */
  startOrder(event: StartOrderEvent): void {
    this.report('startOrder', event);
    const { order, origin } = event;
    if (origin !== OrderOrigin.FAVORITE && origin !== OrderOrigin.REORDER) return;
    this.addedToBasket(
      order.products.map(
        (line) =>
          new AddedToBasketEvent({ categoryProduct: line.categoryProduct, basketProduct: line, addMethod: origin }),
      ),
    );
  }

  private reportOptIns(event: AccountCreatedEvent | AccountUpdatedEvent, asked: OptIn[], page: string): void {
    if (!event.success) return;
    for (const field of asked) if (event.profile?.[field]) this.optInEvent(OPT_INS[field], event.origin || page);
  }

  /** Builds the event immediately, because its data may change soon. Only logs failures. */
  private report<Name extends AnalyticsOperation>(name: Name, report: ReportOf<Name>): void {
    const send = async () => this.logEvent(this.eventBuilder?.[name](report));
    send().catch((failure) => this.reportLogger.error(`The report "${name}" could not be sent`, failure));
  }
}
