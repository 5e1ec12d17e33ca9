import { CoreEnvironment } from '../settings/core-environment';
import { atOffset, dayjs, Dayjs, isPlatformTime, zonedTime } from '../util/date';
import { toUSD } from '../util/number';
import { uniqueBy } from '../util/unique-by';
import { ModelData, withModels } from './base.model';
import { BasketMode, HandoffMode, TimeMode } from './basket-mode';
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

/** What names a product that is ordered on its own: a record of the platform or a menu product. */
type ExclusiveProduct = Pick<Product, 'id' | 'name' | 'isExclusive'>;

/** What the platform adds to the ordering back end's record of a basket. */
export interface BasketExtension {
  cross_sell?: Product[];
  cross_sell_source_used?: string;
  products?: ExclusiveProduct[];
  [key: string]: unknown;
}

const TIMES = ['timewanted', 'readytime', 'earliestreadytime'] as const;

/** The order being built, joined with its restaurant. */
export class Basket extends OrderBase {
  id!: string;
  /** Absent in a basket from storage until it has been fetched again. */
  restaurant?: Restaurant;
  restaurantExtRef?: string;
  vendorid!: number;
  products: BasketProduct[] = [];
  timemode!: TimeMode;
  deliverymode!: HandoffMode;
  /** Absent in a basket that is wanted as soon as possible. */
  timewanted?: Dayjs | null;
  readytime?: Dayjs | null;
  earliestreadytime?: Dayjs | null;
  leadtimeestimateminutes!: number;
  deliveryaddress?: DeliveryAddress | null;
  appliedrewards?: OloReward[];
  discounts?: Discount[];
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
  fees?: Fee[];
  donations?: Donation[];
  allowstip?: boolean;
  suggestedtippercentage?: number | null;
  customfields?: OrderCustomField[];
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
    readTimes(record);
    this.initialize(record);
    this.restaurantExtRef = this.restaurant?.extref ?? this.restaurantExtRef;
    this.tip = this.tip && toUSD(Number(this.tip));
    this.labelDiscount();
    const suggested = this.gorvel?.cross_sell ?? this.crosssell ?? [];
    this.crosssell = this.uniqueCrosssells(
      suggested.map((entry) => (entry instanceof Product ? entry : new Product(entry))),
    );
  }

  static isPickupMode(mode: HandoffMode): boolean {
    return mode === 'pickup' || mode === 'curbside';
  }

  isPickup(): boolean {
    return this.isInStorePickup() || this.isCurbside() || this.isDriveThru();
  }

  inASAPMode(): boolean {
    return this.timemode === 'asap' || (this.inManualFireMode() && !this.timewanted);
  }

  getScheduleDeliveryMode(): string {
    return this.isInHouseDelivery() ? 'delivery' : 'business';
  }

  /** The type of the calendar that governs the times of the hand-off mode. */
  getCalendarKey(): string {
    switch (this.deliverymode) {
      case 'delivery':
      case 'dispatch':
      case 'drivethru':
        return this.deliverymode;
      case 'curbside':
        return 'curbsidepickup';
      case 'pickup':
        return 'carryout';
      default:
        return 'business';
    }
  }

  getTimeWanted(): Dayjs {
    return this.timewanted ? dayjs(this.timewanted) : this.getCurrentTime();
  }

  getEarliestReadyTime(): Dayjs {
    return dayjs(this.earliestreadytime ?? undefined);
  }

  /** Shows the basket's times on a restaurant's clock; times from storage come back without their zone. */
  showTimesAt(utcoffset?: number | null): void {
    for (const key of TIMES) {
      const time = this[key];
      if (time) this[key] = atOffset(time, utcoffset);
    }
  }

  /** When the order can be had, in words: the wanted time, or how long it takes. */
  getTimeWantedLabel(): string {
    if (this.timewanted) {
      return this.getTimeWanted().calendar(this.getCurrentTime(), { sameElse: 'M/D/YYYY [at] h:mm A' });
    }
    if (CoreEnvironment.showTimeReadyRange) return `${this.getReadyRange().join(' - ')} minutes`;
    return this.getEarliestReadyTime().calendar(this.getCurrentTime());
  }

  /** In how many minutes the food is ready when it is ordered now: the least and the most. */
  getReadyRange(): [number, number] {
    const window = this.isEmpty() ? CoreEnvironment.emptyBasketLeadTime : CoreEnvironment.orderWindow;
    const lead = this.leadtimeestimateminutes;
    return [lead + (window?.lower ?? 0), lead + (window?.upper ?? 0)];
  }

  isEmpty(): boolean {
    return !this.products?.length;
  }

  /** Also true for a basket from storage, which has lost its lines until it is read again, but not what they cost. */
  isFilled(): boolean {
    return !this.isEmpty() || this.subtotal > 0;
  }

  /** How many lines there are; without `all` only those of the menu's visible categories, if a menu is there to tell. */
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

  /** The list without later entries of the same product. */
  uniqueCrosssells(products: Product[]): Product[] {
    return uniqueBy(products, ({ id }) => id);
  }

  hasExclusives(): boolean {
    return !!this.exclusiveProduct();
  }

  /** The product that must be ordered on its own, if the basket holds one. */
  exclusiveProduct(): ExclusiveProduct | undefined {
    const named = this.gorvel?.products;
    if (!named?.length) return undefined;
    return (
      named.find((product) => product.isExclusive) ??
      this.products.find((line) => line.categoryProduct?.isExclusive)?.categoryProduct
    );
  }

  /** All donations that the menu offers, each with its line in this basket. */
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
    if (this.appliedrewards?.length) this.discountlabel = this.appliedrewards[0].label;
    if (!this.discounts?.length) return;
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

/** Turns the times of a basket's record into zoned ones and, in a fresh answer, works out the earliest ready time. */
function readTimes(record: Record<string, unknown>): void {
  // A copy has been through this already: adjusting it again would move its ready time at each copy.
  const fresh = isPlatformTime(record['earliestreadytime']);
  const utcoffset = (record['restaurant'] as Restaurant | undefined)?.utcoffset;
  for (const key of TIMES) {
    if (record[key]) record[key] = zonedTime(record[key], utcoffset);
  }
  if (fresh) adjustReadyTime(record as unknown as Basket);
}

function adjustReadyTime(record: Basket): void {
  const isReadyTime = record.timemode === 'asap' && !!record.readytime;
  const lead = record.leadtimeestimateminutes ?? Infinity;
  let delay = 0;
  if (!record.products?.length) delay += lead < 15 ? 16 : 1;
  const missing = (CoreEnvironment.orderTimeOffsetMinutes ?? 0) - lead;
  if (CoreEnvironment.offsetOrderTime && missing > 0 && Basket.isPickupMode(record.deliverymode)) {
    delay += missing;
    record.leadtimeestimateminutes += missing;
  }
  record.earliestreadytime = (isReadyTime ? record.readytime : record.earliestreadytime)?.add(delay, 'minute');
  if (isReadyTime) record.readytime = record.earliestreadytime;
}
