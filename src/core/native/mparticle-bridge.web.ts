/*
 * Implements the customer-data plug-in for browsers on top of the service's own script.
 * `mParticleConfig` fills in the data plan, and `mParticleInit` puts the result on `window`, adds
 * the script and waits for it. The reports share one promise, `sdk`, which gives them the script's
 * object once it has loaded, so they may be called before that. Identity calls turn the script's
 * callbacks into promises, and cart and purchase reports meet in `logProducts`.
 */
import { CoreEnvironment } from '../settings/core-environment';
import { Logger } from '../util/logger.service';
import { MParticleProductActionType, MParticleProductData, MParticlePurchase } from './mparticle';
import type {
  MParticleBridgePlugin,
  MParticleConfig,
  MParticleIdentity,
  MParticleInput,
} from './mparticle-bridge.adapter';

/**
 * Used where the caller names no plan, and for the version only if `planVersionRequired` is set.
 */
const DATA_PLAN = { planId: 'master_data_plan', planVersion: 2 };

interface SdkUser {
  getMPID(): string;
  getAllUserAttributes(): object;
  setUserAttribute(name: string, value: unknown): void;
  setUserAttributeList(name: string, values: string[]): void;
  removeUserAttribute(name: string): void;
}

interface IdentityResult {
  getUser?(): SdkUser | null;
}

type IdentityCall = (request: { userIdentities: object }, answer: (result?: IdentityResult) => void) => void;

/** The parts of the service's script that are used here. */
interface Sdk {
  logEvent(name: string, type: number, attributes?: object): void;
  logPageView(name: string, attributes: object): void;
  Identity: { login: IdentityCall; logout: IdentityCall; getCurrentUser(): SdkUser | null };
  eCommerce: {
    createProduct(...values: unknown[]): object;
    logProductAction(type: number, products: object[], attributes: object, flags: null, purchase?: object): void;
  };
}

/** The script reads its configuration here, and then replaces it. */
const page = window as { mParticle?: unknown };

/** Uses the service's script in a browser. Reports wait until it has loaded. */
export class MParticleBridgeWeb implements MParticleBridgePlugin {
  private readonly logger = new Logger('MParticleBridge');
  /**
   * Keep both fields above `sdk`, whose executor assigns them during construction. With native
   * class fields, a later declaration would reset them to `undefined`.
   */
  private started!: (sdk: Sdk) => void;
  private failed!: (reason: Error) => void;
  /**
   * Settles once. After a failure, later reports reject too, and another `mParticleInit` on this
   * instance can't revive them.
   */
  private readonly sdk = new Promise<Sdk>((resolve, reject) => {
    this.started = resolve;
    this.failed = reject;
  });

  async mParticleConfig(wishes: MParticleInput<'mParticleConfig'>): Promise<MParticleConfig> {
    const { planID: planId = DATA_PLAN.planId, planVer, planVersionRequired, ...others } = wishes;
    const current = planVersionRequired ? DATA_PLAN.planVersion : undefined;
    // A `planVer` of 5 gives version 5. Without one, the version is 2 if `planVersionRequired` is
    // set and otherwise `undefined`, which `scriptAddress` leaves out. `NaN` counts as missing.
    return { ...others, dataPlan: { planId, planVersion: Number.isFinite(planVer) ? planVer : current } };
  }

  /** Rejects if the script can't be loaded, as do the reports that wait for it. */
  async mParticleInit({ key, mParticleConfig }: MParticleInput<'mParticleInit'>): Promise<IdentityResult | undefined> {
    const identified = new Promise<IdentityResult | undefined>((identityCallback) => {
      // The script calls the functions in `rq` when it is ready. `page.mParticle` is read inside
      // the function, because at this moment it isn't yet the script's object.
      const rq = [() => this.started(page.mParticle as Sdk)];
      // Has to be in place before the script is added to the page, since the script looks for it
      // when it runs.
      page.mParticle = { config: { ...mParticleConfig, identityCallback, rq } };
    });
    const script = document.createElement('script');
    script.src = scriptAddress(key, mParticleConfig);
    script.onerror = () => this.failed(new Error('The script of the customer-data service could not be loaded.'));
    document.head.append(script);
    // Waiting for `sdk` first lets a failed script reject here. `identified` alone would stay
    // pending, as nothing would call its callback.
    await this.sdk;
    return identified;
  }

  async logMParticleEvent({
    eventName,
    eventType,
    eventProperties,
  }: MParticleInput<'logMParticleEvent'>): Promise<void> {
    (await this.sdk).logEvent(eventName, eventType, eventProperties);
  }

  async logMParticlePageView({ pageName, pageLink, overrides }: MParticleInput<'logMParticlePageView'>): Promise<void> {
    // The link is sent as `{ page: pageLink }`, unless the caller names another attribute.
    (await this.sdk).logPageView(pageName, { [overrides?.attributeName ?? 'page']: pageLink });
  }

  async logMParticleScreenView(screen: object): Promise<void> {
    // Goes to the app's log and not to the service, so it doesn't wait for the script.
    this.logger.log('Screen view', screen);
  }

  async setUserAttribute({ attributeName, attributeValue }: MParticleInput<'setUserAttribute'>): Promise<void> {
    // Does nothing if the service has no current user. The same holds for the other methods that
    // change attributes.
    (await this.user())?.setUserAttribute(attributeName, attributeValue);
  }

  async setUserAttributeList({
    attributeName,
    attributeValues,
  }: MParticleInput<'setUserAttributeList'>): Promise<void> {
    (await this.user())?.setUserAttributeList(attributeName, attributeValues);
  }

  async removeUserAttribute({ attributeName }: MParticleInput<'removeUserAttribute'>): Promise<void> {
    (await this.user())?.removeUserAttribute(attributeName);
  }

  async getAllUserAttributes(): Promise<object> {
    return (await this.user())?.getAllUserAttributes() ?? {};
  }

  async loginMParticleUser(member: MParticleIdentity): Promise<{ value?: string }> {
    // `value` is `undefined` if the service answers without a user.
    return { value: (await this.identify('login', member))?.getUser?.()?.getMPID() };
  }

  logoutMParticleUser(): Promise<unknown> {
    return this.identify('logout');
  }

  async registerMParticleUser({
    userAttributes,
    ...member
  }: MParticleInput<'registerMParticleUser'>): Promise<unknown> {
    // Registering is a login followed by attributes. They are set on the user in the answer, so
    // the login has to finish first.
    const result = await this.identify('login', member);
    if (!result) throw new Error('The customer-data service has not answered.');
    const user = result.getUser?.();
    for (const [name, value] of Object.entries(userAttributes)) {
      // Skips empty values, including 0 and `false`, and sends the rest as text: `{ visits: 3,
      // dob: '' }` sets just `visits` to "3".
      if (name && value) user?.setUserAttribute(name, String(value));
    }
    return result;
  }

  updateMParticleCart({
    eventType,
    productData,
    customAttributes,
  }: MParticleInput<'updateMParticleCart'>): Promise<void> {
    return this.logProducts(eventType, [productData], customAttributes);
  }

  addMParticleProduct({ productData, customAttributes }: MParticleInput<'addMParticleProduct'>): Promise<void> {
    return this.logProducts(MParticleProductActionType.AddToCart, [productData], customAttributes);
  }

  removeMParticleProduct({ productData, customAttributes }: MParticleInput<'removeMParticleProduct'>): Promise<void> {
    return this.logProducts(MParticleProductActionType.RemoveFromCart, [productData], customAttributes);
  }

  submitPurchaseEvent(purchase: MParticleInput<'submitPurchaseEvent'>): Promise<void> {
    const { productData, customAttributes, transactionAttributes } = purchase;
    return this.logProducts(MParticleProductActionType.Purchase, productData, customAttributes, transactionAttributes);
  }

  async echo<T>(value: T): Promise<T> {
    return value;
  }

  private async user(): Promise<SdkUser | null> {
    return (await this.sdk).Identity.getCurrentUser();
  }

  private async identify(
    call: 'login' | 'logout',
    { email, customerId }: Partial<MParticleIdentity> = {},
  ): Promise<IdentityResult | undefined> {
    const { Identity } = await this.sdk;
    // Spreading an empty string, `null` or `undefined` adds no key, so a logout sends `{}`. The
    // service's key is `customerid`, in lower case.
    const userIdentities = { ...(email && { email }), ...(customerId && { customerid: customerId }) };
    // The answer may be `undefined`, which `registerMParticleUser` treats as a failure and
    // `loginMParticleUser` as a missing id.
    return new Promise((answer) => Identity[call]({ userIdentities }, answer));
  }

  /**
   * Sends the products in one action, so that the totals in `purchase` are counted once however
   * many products there are.
   */
  private async logProducts(
    type: MParticleProductActionType,
    products: MParticleProductData[],
    customAttributes: object,
    purchase?: MParticlePurchase,
  ): Promise<void> {
    const { eCommerce } = await this.sdk;
    // Unused: variant, category, brand, position and coupon.
    const none = Array<undefined>(5).fill(undefined);
    // `createProduct` takes its values by position. The five `undefined` hold the unused places,
    // so that the attributes arrive as the tenth value.
    const records = products.map(({ name, sku, cost, quantity, attributes }) =>
      eCommerce.createProduct(name, sku, cost, quantity, ...none, attributes || undefined),
    );
    eCommerce.logProductAction(type, records, customAttributes, null, purchase);
  }
}

function scriptAddress(key: string, { isDevelopmentMode, dataPlan }: MParticleConfig): string {
  const own = `https://jssdkcdns.mparticle.com/js/v2/${encodeURIComponent(key)}/mparticle.js`;
  const { planId, planVersion } = dataPlan;
  const query = new URLSearchParams({ env: isDevelopmentMode ? '1' : '0', plan_id: planId });
  if (planVersion) query.set('plan_version', String(planVersion));
  // The query is appended with "?", so a configured script URL must not contain a query of its
  // own.
  return `${CoreEnvironment.mParticleScriptUrl ?? own}?${query}`;
}
