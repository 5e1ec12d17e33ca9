import { Injectable, SecurityContext, inject } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { Platform } from '@ionic/angular/platform';
import { BehaviorSubject, Subscription, firstValueFrom } from 'rxjs';
import { askGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AlertModalConfig } from '../models/alert-modal-config.model';
import { MobileAppSettings } from '../models/device-settings.model';
import { AppLifecycle } from '../native/app-lifecycle.adapter';
import { DeviceInfo, PhoneModel } from '../native/device-info.adapter';
import { InAppBrowser } from '../native/in-app-browser.adapter';
import { LocationPermission } from '../native/location-permission.adapter';
import { NativeAlerts } from '../native/native-alerts.adapter';
import { PunchhHelper } from '../native/punchh-helper.adapter';
import { ScreenBrightness } from '../native/screen-brightness.adapter';
import { SoftKeyboard } from '../native/soft-keyboard.adapter';
import { SystemSettings } from '../native/system-settings.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { compareVersions } from '../util/compare-versions';
import { Logger } from '../util/logger.service';
import { NativeAlertService } from './native-alert.service';
import { updateDialog } from './update-dialog';

/** Functions of the phone, with a replacement for browsers. */
@Injectable({ providedIn: 'root' })
export class NativeShellService {
  /** `undefined` in a browser, and until the phone has responded. */
  device?: PhoneModel;
  userDefaultScreenBrightness?: number;
  /** Whether the installed version is too old to be used. */
  updateRequired = false;

  /** Whether the guest has refused to open the phone's settings, or they didn't open. */
  private hasDeclinedSettings = false;

  readonly alertController = inject(NativeAlerts);

  protected readonly actions = inject(AppStateActions);
  protected readonly platform = inject(Platform);
  protected readonly browser = inject(InAppBrowser);
  private readonly selectors = inject(AppStateSelectors);
  private readonly nativeAlerts = inject(NativeAlertService);
  private readonly askForUpdate = updateDialog();
  private readonly sanitizer = inject(DomSanitizer);
  private readonly lifecycle = inject(AppLifecycle);
  private readonly deviceInfo = inject(DeviceInfo);
  private readonly brightness = inject(ScreenBrightness);
  private readonly keyboard = inject(SoftKeyboard);
  private readonly systemSettings = inject(SystemSettings);
  private readonly locationPermission = inject(LocationPermission);
  private readonly punchhHelper = inject(PunchhHelper);
  private readonly logger = new Logger('NativeShellService');

  private readonly subs = new Subscription();
  private readonly softKeyboardVisible = new BehaviorSubject(false);
  private keyboardWatch?: Subscription;

  readonly keyboardOpen = this.softKeyboardVisible.asObservable();

  constructor() {
    if (this.platform.is('hybrid')) this.subscribeToKeyboard();
    if (CoreEnvironment.isMobileApp) void this.readDevice();
  }

  private async readDevice(): Promise<void> {
    this.device = await this.deviceInfo.phone();
    this.userDefaultScreenBrightness = await this.brightness.read();
  }

  /** Has several callers, but one subscription is enough. */
  subscribeToKeyboard(): void {
    if (!CoreEnvironment.isMobileApp || this.keyboardWatch) return;
    this.keyboardWatch = this.keyboard.open.subscribe((open) => {
      this.softKeyboardVisible.next(open);
      if (open && this.isIos()) setTimeout(scrollToFocusedField, 800);
    });
    this.subs.add(this.keyboardWatch);
  }

  /** Stores the phone's id and user agent, which are sent to the loyalty program as headers. */
  initializePunchhHeaders(): void {
    if (!CoreEnvironment.punchh) return;
    void this.storeHeader('punchhDeviceId', 'getDeviceId');
    void this.storeHeader('punchhUserAgent', 'getUserAgent');
  }

  private async storeHeader(field: 'punchhDeviceId' | 'punchhUserAgent', question: 'getDeviceId' | 'getUserAgent') {
    try {
      const { value } = await this.punchhHelper[question]();
      if (!value) return this.logger.log(`The phone has no answer to ${question}`);
      const settings = this.selectors.now().mobileAppSettings;
      this.actions.setMobileAppSettings(new MobileAppSettings({ ...settings, [field]: value }));
    } catch (failure) {
      this.logger.error(`The phone could not answer ${question}`, failure);
    }
  }

  async notifyForcedUpdate(): Promise<void> {
    if (await this.askForUpdate('forced_update', { forceIonAlert: true, backdropDismiss: false })) this.openStore();
  }

  /** Shows a native alert. Returns a text that says how it was closed; `null` if it couldn't be shown. */
  constructIonAlert(config: AlertModalConfig): Promise<string | null> {
    return this.nativeAlerts.open(config);
  }

  /** Whether the app may locate the device. Never asks the guest. */
  mayLocate(): Promise<boolean> {
    return this.requestLocationPermission({ dontPrompt: true });
  }

  /**
   * Whether the app may locate the device. Asks the guest, unless `dontPrompt` is set. In the state `denied`, the phone
   * no longer asks. Then `askSettings` offers the system settings: always after a tap (`isTap`), otherwise until the
   * guest says no.
   */
  async requestLocationPermission({
    askSettings = false,
    dontPrompt = false,
    androidAppDetails = false,
    isTap = false,
  } = {}): Promise<boolean> {
    const state = (await this.locationPermission.state()).toLowerCase();
    if (state.startsWith('prompt')) return !dontPrompt && (await this.locationPermission.request()) === 'granted';
    if (state !== 'denied') return true;
    if (!askSettings || (this.hasDeclinedSettings && !isTap)) return false;
    this.hasDeclinedSettings = !(await this.askToGoToSettings('location', androidAppDetails));
    if (this.hasDeclinedSettings) return false;
    try {
      await this.waitForResume();
    } catch {
      return false;
    }
    return (await this.locationPermission.state()) === 'granted';
  }

  /** Offers the system settings after the guest has refused "location" or "notification" services. */
  async askToGoToSettings(kind: string, androidAppDetails = false): Promise<boolean> {
    const question =
      `It looks like you've denied ${kind} services already. ` +
      `Would you like to open system settings to enable ${kind} services?`;
    return (await this.ask('Open In Settings?', question)) && this.openAppSettings(androidAppDetails);
  }

  /** Opens the phone's location settings, or with `androidAppDetails` the app's own. An iPhone has only the latter. */
  openAppSettings(androidAppDetails = false): Promise<boolean> {
    return this.systemSettings.open(androidAppDetails ? 'app' : 'location');
  }

  compareVersions(a: string, operator: string, b: string): boolean {
    return compareVersions(a, operator, b);
  }

  /** Opens the app's page in the app store. Some brands have no phone app. */
  openStore(): void {
    const { iosAppLink, androidAppLink } = CoreEnvironment;
    const address = this.platform.is('ios') ? iosAppLink : androidAppLink;
    if (address) this.launchBrowser(address);
  }

  /** Resolves when the app returns to the foreground. */
  waitForResume(): Promise<void> {
    return firstValueFrom(this.lifecycle.resume);
  }

  /**
   * Opens a page outside the app: from the phone app in a browser, otherwise in a new tab. Does nothing at a kiosk,
   * because the guest couldn't return to the app.
   */
  launchBrowser(url: string, inApp = false): void {
    if (!CoreEnvironment.isKiosk) this.openOutside(this.safeAddress(url), inApp);
  }

  protected openOutside(address: string, inApp: boolean): void {
    if (!this.platform.is('hybrid')) window.open(address, '_blank', 'noopener, noreferrer');
    else if (inApp || CoreEnvironment.supportsInAppBrowser) this.browser.open(address, 'location=no');
    else window.open(address, '_system');
  }

  killSubs(): void {
    this.subs.unsubscribe();
  }

  /** Disables script URLs, because some URLs come from content or restaurants. */
  private safeAddress(url: string): string {
    return this.sanitizer.sanitize(SecurityContext.URL, url) ?? '';
  }

  private ask(title: string, text: string, more?: Partial<AlertModalConfig>): Promise<boolean> {
    return askGuest(this.actions, { title, text, button: 'Yes', closeButton: 'No', ...more });
  }

  private isIos(): boolean {
    return this.device?.platform.toLowerCase() === 'ios';
  }

  // For other brands.

  /** Restores the screen's brightness when the app is paused, and asks for a required update when it resumes. */
  subscribeToPause(): void {
    if (!CoreEnvironment.isMobileApp) return;
    this.subs.add(
      this.lifecycle.pause.subscribe(() => {
        if (this.userDefaultScreenBrightness !== undefined) void this.brightness.set(this.userDefaultScreenBrightness);
        void this.keyboard.hide();
      }),
    );
    this.subs.add(
      this.lifecycle.resume.subscribe(() => {
        if (this.updateRequired && CoreEnvironment.requireForcedUpdate) void this.notifyForcedUpdate();
      }),
    );
  }

  /** Whether this is an iPhone X or a newer model. */
  determineIosVersion(): boolean {
    const model = this.device?.model ?? '';
    if (!CoreEnvironment.isMobileApp || !this.platform.is('hybrid') || !this.isIos()) return false;
    const generation = parseInt(/iphone(..)/i.exec(model)?.[1] ?? '', 10);
    return generation >= 11 || ['iPhone10,3', 'iPhone10,6'].includes(model);
  }

  androidTenAndUp(): boolean {
    const { platform, osVersion = '' } = this.device ?? {};
    return !!CoreEnvironment.isMobileApp && platform === 'android' && parseFloat(osVersion) >= 10;
  }

  /** Offers the phone app to guests of the web site. */
  async askAboutApp(): Promise<void> {
    const once = { name: 'suggest-app', once: true };
    if (!(await this.ask('HEY!', 'Would you like to open the app?', once))) {
      return this.actions.setDeclinedToOpenApp(true);
    }
    window.open(`${CoreEnvironment.apiClientId}://`);
    setTimeout(() => this.openStore(), 50);
  }
}

function scrollToFocusedField(): void {
  document.activeElement?.scrollIntoView({ behavior: 'smooth', block: 'center' });
}
