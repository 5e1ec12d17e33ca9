/** The service's own numbers for types of events. */
export enum MParticleEventType {
  Navigation = 1,
  Location,
  Search,
  Transaction,
  UserContent,
  UserPreference,
  Social,
  Other,
}

/** The service's own numbers for actions on a product. */
export enum MParticleProductActionType {
  Unknown,
  AddToCart,
  RemoveFromCart,
  Checkout,
  CheckoutOption,
  Click,
  ViewDetail,
  Purchase,
  Refund,
  AddToWishlist,
  RemoveFromWishlist,
}

/** Values of the attributes for a member's subscriptions. */
export enum MParticleSubscriptionStatus {
  Subscribed = 'subscribed',
  Unsubscribed = 'unsubscribed',
}

export enum MParticlePlatform {
  Web = 'web',
  IPhone = 'iOS',
  Android = 'android',
}

export interface MParticleProductData {
  name: string;
  /** The same text as `name`. */
  sku: string;
  /** Price of one item. */
  cost: number;
  quantity: number;
  /** The product's metadata; an empty string if there is none. */
  attributes: Record<string, string> | '';
}

export interface MParticlePurchase {
  Id: string;
  Revenue: number;
  Tax: number;
}
