import { CoreEnvironment } from '../settings/core-environment';
import { atOffset, dayjs, Dayjs, isPlatformTime, nowAt, zonedTime } from '../util/date';
import { toUSD } from '../util/number';
import { uniqueBy } from '../util/unique-by';
import { ModelData, withModels } from './base.model';
import { BasketMode, HANDOFF_CALENDARS, HandoffMode, PICKUP_MODES, TimeMode } from './basket-mode';
import { BasketProduct } from './basket-product.model';
import { Discount, Donation, Fee } from './charge.model';
import { OrderCustomField } from './custom-field.model';
import { DeliveryAddress } from './delivery.model';
import { menuProductOf } from './menu-lookups';
import { OloReward } from './olo-reward.model';
import { OrderBase } from './order.base';
import { Product } from './product.model';
import type { Restaurant } from './restaurant.model';

/** A donation of the menu and the basket's line of it, if there is one. */
interface DonationProduct {
  categoryProduct: Product;
  basketProduct?: BasketProduct;
}

/** A record of the platform or a menu product. With `isExclusive`, it must be ordered alone. */
type ExclusiveProduct = Pick<Product, 'id' | 'name' | 'isExclusive'>;

/** Fields that the platform adds to the ordering back end's basket. */
export interface BasketExtension {
  cross_sell?: Product[];
  cross_sell_source_used?: string;
  products?: ExclusiveProduct[];
  [key: string]: unknown;
}

const TIMES = ['timewanted', 'readytime', 'earliestreadytime'] as const;

/**
 * The order being built, with its restaurant. Contains all fields that the platform sends. The local platform
 * creates them in `basketOf` (`platform/baskets/baskets.ts`). They survive a reload, except those that `keptOf` omits
 * (`core/state/kept-state.ts`). If the guest can change a field, `initializeBasket` and `restoreOldBasket` must copy it to
 * a new basket (`core/facade/app-state-moves.base.ts`).
 */
export class Basket extends OrderBase {
  id!: string;
  /** Missing in a basket from storage, and if the restaurant couldn't be loaded. */
  restaurant?: Restaurant;
  restaurantExtRef?: string;
  vendorid!: number;
  products: BasketProduct[] = [];
  timemode!: TimeMode;
  deliverymode!: HandoffMode;
  /** Missing or `null` if the order isn't for a set time. */
  timewanted?: Dayjs | null;
  readytime?: Dayjs | null;
  earliestreadytime?: Dayjs | null;
  leadtimeestimateminutes?: number;
  deliveryaddress?: DeliveryAddress | null;
  appliedrewards: OloReward[] = [];
  discounts: Discount[] = [];
  discount?: number;
  discountlabel?: string;
  coupondiscount?: number;
  coupon?: { couponcode: string; description?: string } | null;
  subtotal!: number;
  salestax!: number;
  tip!: number;
  total!: number;
  totalfees?: number;
  customerhandoffcharge?: number;
  fees: Fee[] = [];
  donations: Donation[] = [];
  allowstip?: boolean;
  suggestedtippercentage?: number | null;
  customfields: OrderCustomField[] = [];
  maximumbasketquantity?: number | null;
  maximumquantity?: number | null;
  gorvel?: BasketExtension;
  crosssell: Product[] = [];
  itemsnottransferred: unknown[] = [];
  isExclusive = false;

  constructor(data: ModelData<Basket>) {
    super();
    const record = withModels(data, {
      donations: Donation,
      products: BasketProduct,
      appliedrewards: OloReward,
      deliveryaddress: DeliveryAddress,
      discounts: Discount,
      fees: Fee,
    });
    convertTimes(record);
    this.initialize(record);
    this.restaurantExtRef = this.restaurant?.extref ?? this.restaurantExtRef;
    this.tip = this.tip && toUSD(Number(this.tip));
    this.labelDiscount();
    const suggested = this.gorvel?.cross_sell ?? this.crosssell;
    this.crosssell = this.uniqueCrosssells(
      suggested.map((entry) => (entry instanceof Product ? entry : new Product(entry))),
    );
  }

  static isPickupMode(mode: HandoffMode): boolean {
    return PICKUP_MODES.includes(mode) && mode !== 'drivethru';
  }

  isPickup(): boolean {
    return PICKUP_MODES.includes(this.deliverymode);
  }

  inASAPMode(): boolean {
    return this.timemode === 'asap' || (this.inManualFireMode() && !this.timewanted);
  }

  getScheduleDeliveryMode(): string {
    return this.isInHouseDelivery() ? 'delivery' : 'business';
  }

  /** The type of the calendar with the hours of the hand-off mode. */
  getCalendarKey(): string {
    return HANDOFF_CALENDARS[this.deliverymode];
  }

  getTimeWanted(): Dayjs {
    return this.timewanted ? dayjs(this.timewanted) : this.getCurrentTime();
  }

  getEarliestReadyTime(): Dayjs {
    return dayjs(this.earliestreadytime ?? nowAt());
  }

  /** Converts the times to a restaurant's time zone, because storage loses the zone. */
  showTimesAt(utcoffset?: number | null): void {
    for (const key of TIMES) {
      const time = this[key];
      if (time) this[key] = atOffset(time, utcoffset);
    }
  }

  /** The wanted time, or else when the food is ready, as text. */
  getTimeWantedLabel(): string {
    if (this.timewanted) {
      return this.getTimeWanted().calendar(this.getCurrentTime(), { sameElse: 'M/D/YYYY [at] h:mm A' });
    }
    if (CoreEnvironment.showTimeReadyRange) return `${this.getReadyRange().join(' - ')} minutes`;
    return this.getEarliestReadyTime().calendar(this.getCurrentTime());
  }

  /** Minimum and maximum minutes until the food is ready, if ordered now. */
  getReadyRange(): [number, number] {
    const window = this.isEmpty() ? CoreEnvironment.emptyBasketLeadTime : CoreEnvironment.orderWindow;
    const lead = this.leadtimeestimateminutes ?? 0;
    return [lead + (window?.lower ?? 0), lead + (window?.upper ?? 0)];
  }

  isEmpty(): boolean {
    return !this.products.length;
  }

  /** Whether there are items. A basket from storage has no lines yet, but a subtotal. */
  isFilled(): boolean {
    return !this.isEmpty() || this.subtotal > 0;
  }

  /** Number of lines; without `all`, only in visible categories, and `undefined` without lines or a menu. */
  getTotalProducts(all = false): number | undefined {
    if (all) return this.products.length;
    const menu = this.restaurant?.menu;
    if (this.isEmpty() || !menu) return undefined;
    return this.products.filter((line) => {
      const product = menuProductOf(line, menu);
      return product && !product.category?.hiddenCategory();
    }).length;
  }

  getMaximumQuantity(): number | null | undefined {
    return this.maximumbasketquantity || this.maximumquantity;
  }

  uniqueCrosssells(products: Product[]): Product[] {
    return uniqueBy(products, ({ id }) => id);
  }

  hasExclusives(): boolean {
    return !!this.exclusiveProduct();
  }

  /** The product that must be ordered alone, if any. */
  exclusiveProduct(): ExclusiveProduct | undefined {
    const named = this.gorvel?.products;
    if (!named?.length) return undefined;
    return (
      named.find((product) => product.isExclusive) ??
      this.products.find((line) => line.categoryProduct?.isExclusive)?.categoryProduct
    );
  }

  /** The donations that the menu offers, each with its line in this basket, if any. */
  getDonationProducts(): DonationProduct[] {
    const offered = this.restaurant?.menu?.donationProducts() ?? [];
    return offered.map((categoryProduct) => ({
      categoryProduct,
      basketProduct: this.products.find((line) => line.productId === categoryProduct.id),
    }));
  }

  hasDonation(): BasketProduct | undefined {
    return this.getDonationProducts().find((donation) => donation.basketProduct)?.basketProduct;
  }

  private labelDiscount(): void {
    if (this.appliedrewards.length) this.discountlabel = this.appliedrewards[0].label;
    if (!this.discounts.length) return;
    this.coupondiscount = this.discounts[0].amount;
    if (this.coupon) this.discountlabel = this.coupon.couponcode;
  }

  // For other brands.
  static readonly ASAP = BasketMode.ASAP;
  static readonly LATER = BasketMode.LATER;
  static readonly MODE_PICKUP = BasketMode.MODE_PICKUP;
  static readonly MODE_DISPATCH = BasketMode.MODE_DISPATCH;
  static readonly MODE_CURBSIDE = BasketMode.MODE_CURBSIDE;
  static readonly MODE_DELIVERY = BasketMode.MODE_DELIVERY;
  static readonly MODE_DRIVE_THRU = BasketMode.MODE_DRIVE_THRU;
}

/** Adds the time zone to a basket's times. In a new response, also adjusts the earliest ready time. */
function convertTimes(record: Record<string, unknown>): void {
  // A copy is already adjusted. Adjusting it again would delay its ready time with every copy.
  const fresh = isPlatformTime(record['earliestreadytime']);
  const utcoffset = (record['restaurant'] as Restaurant | undefined)?.utcoffset;
  for (const key of TIMES) {
    if (record[key]) record[key] = zonedTime(record[key], utcoffset);
  }
  if (fresh) adjustReadyTime(record);
}

function adjustReadyTime(record: Partial<Basket>): void {
  const isReadyTime = record.timemode === 'asap' && !!record.readytime;
  const lead = record.leadtimeestimateminutes ?? Infinity;
  let delay = 0;
  if (!record.products?.length) delay += lead < 15 ? 16 : 1;
  const missing = (CoreEnvironment.orderTimeOffsetMinutes ?? 0) - lead;
  if (CoreEnvironment.offsetOrderTime && missing > 0 && Basket.isPickupMode(record.deliverymode!)) {
    delay += missing;
    record.leadtimeestimateminutes = lead + missing;
  }
  record.earliestreadytime = (isReadyTime ? record.readytime : record.earliestreadytime)?.add(delay, 'minute');
  if (isReadyTime) record.readytime = record.earliestreadytime;
}
