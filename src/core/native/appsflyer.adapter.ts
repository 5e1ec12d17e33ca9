import { Injectable, NgZone, inject } from '@angular/core';
import { PluginListenerHandle, registerPlugin } from '@capacitor/core';
import { pluginEvents } from './plugin-events';

export interface LinkData {
  deep_link_value?: string | null;
}

/** The link that opened the app. */
export interface DeepLink {
  status: 'FOUND' | 'NOT_FOUND' | 'ERROR';
  deepLink?: LinkData;
  error?: string;
}

/** The source of an installation. */
export interface Conversion {
  callbackName: 'onConversionDataSuccess' | 'onConversionDataFail';
  data?: LinkData & { af_status?: string; is_first_launch?: boolean };
}

/** The campaign that opened the app. */
export interface Attribution {
  callbackName: 'onAppOpenAttribution' | 'onAttributionFailure';
  data?: LinkData;
  errorMessage?: string;
}

export interface AppsFlyerOptions {
  devKey: string;
  appID: string;
  isDebug: boolean;
  waitForATTUserAuthorization: number; // seconds
  minTimeBetweenSessions: number; // seconds
  registerOnDeepLink: boolean;
  registerConversionListener: boolean;
  registerOnAppOpenAttribution: boolean;
  useReceiptValidationSandbox: boolean;
  useUninstallSandbox: boolean;
}

interface AppsFlyerPlugin {
  addListener<Data>(event: string, listener: (data: Data) => void): Promise<PluginListenerHandle>;
  addPushNotificationDeepLinkPath(options: { path: string[] }): Promise<void>;
  initSDK(options: AppsFlyerOptions): Promise<unknown>;
  logEvent(event: { eventName: string; eventValue: unknown }): Promise<unknown>;
}

const plugin = registerPlugin<AppsFlyerPlugin>('AppsFlyerPlugin');

/** Reports which links and campaigns led to installing or opening the phone app. Each call rejects in a browser. */
@Injectable({ providedIn: 'root' })
export class AppsFlyerSdk {
  private readonly zone = inject(NgZone);

  readonly links = this.eventsOf<DeepLink>('udl_callback');
  readonly conversions = this.eventsOf<Conversion>('conversion_callback');
  readonly attributions = this.eventsOf<Attribution>('oaoa_callback');

  /** `name` is the field of push messages that contains the link. */
  readLinksOfPushMessages(name: string): Promise<void> {
    return plugin.addPushNotificationDeepLinkPath({ path: [name] });
  }

  async start(options: AppsFlyerOptions): Promise<void> {
    await plugin.initSDK(options);
  }

  async log(eventName: string, eventValue: unknown): Promise<void> {
    await plugin.logEvent({ eventName, eventValue });
  }

  private eventsOf<T>(event: string) {
    return pluginEvents<T>(this.zone, (emit) => plugin.addListener(event, emit));
  }
}
