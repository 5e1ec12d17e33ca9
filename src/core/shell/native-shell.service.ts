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

/** What the app asks of the phone around it, with an answer for browsers too. */
@Injectable({ providedIn: 'root' })
export class NativeShellService {
  /** Unset until the phone has answered, and in a browser. */
  device?: PhoneModel;
  userDefaultScreenBrightness?: number;
  /** Set when the installed version is too old to go on with. */
  updateRequired = false;

  /** She doesn't want to go to the settings of the phone. */
  private hasDeclinedSettings = false;

  /** The alerts in the phone's own style. */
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

  /** Asked for at creation and again by the root component: one watch is enough. */
  subscribeToKeyboard(): void {
    if (!CoreEnvironment.isMobileApp || this.keyboardWatch) return;
    this.keyboardWatch = this.keyboard.open.subscribe((open) => {
      this.softKeyboardVisible.next(open);
      if (open && this.isIos()) setTimeout(scrollToFocusedField, 800);
    });
    this.subs.add(this.keyboardWatch);
  }

  /** The loyalty program wants to know the phone; the stored answers go along as headers. */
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

  /** Shows an alert in the phone's own style. Tells in words how it closed, or null when it could not be shown. */
  constructIonAlert(config: AlertModalConfig): Promise<string | null> {
    return this.nativeAlerts.open(config);
  }

  /** Whether the app may know where the device is, as things stand: nobody is asked. */
  mayLocate(): Promise<boolean> {
    return this.requestLocationPermission({ dontPrompt: true });
  }

  /**
   * Whether the app may know where the device is. Asks the owner unless `dontPrompt`; once refused, only the system
   * settings can help, which `askSettings` offers: at each of her taps, but by itself no more after a "No".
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

  /** Offers the system settings to somebody who has refused the "location" or "notification" services. */
  async askToGoToSettings(kind: string, androidAppDetails = false): Promise<boolean> {
    const question =
      `It looks like you've denied ${kind} services already. ` +
      `Would you like to open system settings to enable ${kind} services?`;
    return (await this.ask('Open In Settings?', question)) && this.openAppSettings(androidAppDetails);
  }

  /** On Android the location settings, unless the app's own page is wanted; an iPhone has only that. */
  openAppSettings(androidAppDetails = false): Promise<boolean> {
    return this.systemSettings.open(androidAppDetails ? 'app' : 'location');
  }

  compareVersions(a: string, operator: string, b: string): boolean {
    return compareVersions(a, operator, b);
  }

  /** Where the newest version is to be had. A brand may have no phone app. */
  openStore(): void {
    const { iosAppLink, androidAppLink } = CoreEnvironment;
    const address = this.platform.is('ios') ? iosAppLink : androidAppLink;
    if (address) this.launchBrowser(address);
  }

  /** The next return of the app to the foreground. */
  waitForResume(): Promise<void> {
    return firstValueFrom(this.lifecycle.resume);
  }

  /**
   * Opens a page outside the app: on a phone in the system's browser or in one above the app, on the web in a new tab. A kiosk
   * stays where it is, for nothing leads back there.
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

  /** Addresses come from content and restaurants as well; one that holds a script must not run in the app. */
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

  /** Gives the screen its own brightness back while the app is away, and asks for the update when it returns. */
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

  /** Whether this is an iPhone with the tall screen, which came with the iPhone X. */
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

  /** Offers the phone app to visitors of the web site. */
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
