/** The service's own numbers for kinds of events. */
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

/** The service's own numbers for what is done with a product. */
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

/** Values of the attributes that tell what a member has agreed to. */
export enum MParticleSubscriptionStatus {
  Subscribed = 'subscribed',
  Unsubscribed = 'unsubscribed',
}

/** Where a report comes from. */
export enum MParticlePlatform {
  Web = 'web',
  IPhone = 'iOS',
  Android = 'android',
}

export interface MParticleProductData {
  name: string;
  /** The name again: that is how the service knows our products. */
  sku: string;
  /** What one piece costs. */
  cost: number;
  quantity: number;
  /** What the restaurant notes about the product; an empty text for nothing. */
  attributes: Record<string, string> | '';
}

export interface MParticlePurchase {
  Id: string;
  Revenue: number;
  Tax: number;
}
