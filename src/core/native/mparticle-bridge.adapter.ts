/*
 * Gives the app one typed entry point, `MParticleBridge.call`, to the operations of the
 * customer-data plug-in. The plug-in's interface is the single source of the types: names, inputs
 * and answers are derived from it. Calls go to native code on phones and to a class that is
 * imported on first use in browsers.
 */
import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';
import type {
  MParticleEventType,
  MParticleProductActionType,
  MParticleProductData,
  MParticlePurchase,
} from './mparticle';

export interface MParticleIdentity {
  email: string;
  /**
   * The browser's implementation leaves out an id that is `null`, missing or empty.
   */
  customerId?: string | null;
}

export interface MParticleConfig {
  isDevelopmentMode?: boolean;
  dataPlan: { planId: string; planVersion?: number };
  identifyRequest?: object;
  logLevel?: 'none' | 'debug';
}

/**
 * What a caller asks for. `mParticleConfig` turns the flat `planID` and `planVer` into the nested
 * `dataPlan` of `MParticleConfig`.
 */
interface MParticleConfigWishes extends Pick<MParticleConfig, 'isDevelopmentMode' | 'identifyRequest' | 'logLevel'> {
  planID?: string;
  planVer?: number;
  /** Whether to use the current version of the data plan if `planVer` is missing. */
  planVersionRequired?: boolean;
}

interface CartChange {
  productData: MParticleProductData;
  customAttributes: object;
}

/** The names are those of the phone app's native code. */
export interface MParticleBridgePlugin {
  mParticleConfig(wishes: MParticleConfigWishes): Promise<MParticleConfig>;
  /**
   * Takes the answer of `mParticleConfig`, so that has to be called first.
   */
  mParticleInit(start: { key: string; mParticleConfig: MParticleConfig }): Promise<unknown>;
  logMParticleEvent(event: {
    eventName: string;
    eventType: MParticleEventType;
    eventProperties?: object;
  }): Promise<void>;
  logMParticlePageView(page: {
    pageName: string;
    pageLink: string;
    overrides?: { attributeName?: string };
  }): Promise<void>;
  logMParticleScreenView(screen: object): Promise<void>;
  setUserAttribute(attribute: { attributeName: string; attributeValue: unknown }): Promise<void>;
  setUserAttributeList(attribute: { attributeName: string; attributeValues: string[] }): Promise<void>;
  removeUserAttribute(attribute: { attributeName: string }): Promise<void>;
  getAllUserAttributes(): Promise<object>;
  /** Returns the member's id in the service. */
  loginMParticleUser(member: MParticleIdentity): Promise<{ value?: string }>;
  logoutMParticleUser(noIdentity: object): Promise<unknown>;
  registerMParticleUser(member: MParticleIdentity & { userAttributes: object }): Promise<unknown>;
  updateMParticleCart(change: CartChange & { eventType: MParticleProductActionType }): Promise<void>;
  addMParticleProduct(change: CartChange): Promise<void>;
  removeMParticleProduct(change: CartChange): Promise<void>;
  submitPurchaseEvent(purchase: {
    productData: MParticleProductData[];
    customAttributes: object;
    transactionAttributes: MParticlePurchase;
  }): Promise<void>;
  echo<T>(value: T): Promise<T>;
}

/**
 * The only instance in a browser, because two simultaneous first calls would each create one:
 * https://github.com/ionic-team/capacitor/issues/6938
 */
let inBrowser: MParticleBridgePlugin | undefined;
/**
 * The instance must be shared, because it holds the promise that `mParticleInit` settles. Reports
 * sent to a second instance would wait for a script that this one never starts.
 */
const plugin = registerPlugin<MParticleBridgePlugin>('MParticleBridgePlugin', {
  web: () => import('./mparticle-bridge.web').then((file) => (inBrowser ??= new file.MParticleBridgeWeb())),
});

type Operations = MParticleBridgePlugin;
export type MParticleOperation = keyof Operations;
/**
 * For example, the input of `removeUserAttribute` is `{ attributeName: string }`, and the answer
 * of `loginMParticleUser` is `{ value?: string }`, without its promise. A change to the interface
 * therefore shows up as a type error at the callers.
 */
export type MParticleInput<Name extends MParticleOperation> = Parameters<Operations[Name]>[0];
export type MParticleAnswer<Name extends MParticleOperation> = Awaited<ReturnType<Operations[Name]>>;

/** The customer-data service. Uses a native plug-in on phones, and the service's script in browsers. */
@Injectable({ providedIn: 'root' })
export class MParticleBridge {
  call<Name extends MParticleOperation>(name: Name, input: MParticleInput<Name>): Promise<MParticleAnswer<Name>> {
    // The cast is needed because TypeScript can't match the input to the method while `Name` is
    // still generic. The signature of `call` keeps the pair correct for callers.
    return (plugin[name] as (input: unknown) => Promise<MParticleAnswer<Name>>)(input);
  }
}
