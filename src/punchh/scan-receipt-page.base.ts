import { DOCUMENT, Directive, OnDestroy, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { Platform } from '@ionic/angular/platform';
import { exhaustMap, take } from 'rxjs';
import { tellGuest } from '../core/facade/alerts';
import { AppStateActions } from '../core/facade/app-state-actions.service';
import { Restaurant } from '../core/models/restaurant.model';
import { BarcodeScanner } from '../core/native/barcode-scanner.adapter';
import { QrScanner } from '../core/native/qr-scanner.adapter';
import { ScreenBrightness } from '../core/native/screen-brightness.adapter';
import { CoreEnvironment } from '../core/settings/core-environment';
import { STYLED_ALERT_TITLES } from '../core/shell/alert-words';
import { DashboardService } from '../core/shell/dashboard.service';
import { ModalController } from '../core/shell/modal-controller.adapter';
import { Modals } from '../core/shell/modals';
import { PageVisit, PageWork, ignoreLeft } from '../core/shell/page-visit';
import { ScreenLoader } from '../core/shell/screen-loader';
import { AppStateSelectors } from '../core/state/app-state-selectors.service';
import { Logger } from '../core/util/logger.service';
import { pause } from '../core/util/pause';
import { UtilService } from '../core/util/util.service';
import { ClaimsService } from './claims.service';
import { PointsEarned } from './punchh-api.service';
import { PunchhService } from './punchh.service';
import { SCAN_ERROR } from './scan-modal/web-scanner';

/** Fields for a receipt or a promotion code. Brands may leave some out. */
export interface ReceiptControls {
  barcodeNumber: FormControl<string>;
  appCode?: FormControl<string>;
  /** The restaurant's `extref`. */
  locationId?: FormControl<string | null>;
}

/** The loyalty program's error messages for a refused receipt or code. */
export interface ClaimRefusal {
  code?: string | string[];
  base?: string[];
}

export function claimRefusal(failure: unknown): ClaimRefusal {
  return (failure as { error?: { errors?: ClaimRefusal } | null } | null)?.error?.errors ?? {};
}

/** Data and options of a claim that aren't in the form. */
export interface Purchase {
  restaurant?: Restaurant;
  /** A dialog in which the member chooses the restaurant. */
  finder?: ScreenLoader;
  /** Whether the form is in a dialog, which closes after the receipt was sent. */
  inModal?: boolean;
  locationRequired?: boolean;
}

const scanModal = () =>
  import('./scan-modal/punchh-scan-modal.component').then((file) => file.PunchhScanModalComponent);

/** Delay of an alert, so that a dialog can close first. */
const PAUSE_MS = 250;

/**
 * Behaviour of a page on which members claim a receipt or promotion code, typed or scanned. By default, the screen
 * is at full brightness while the page is open.
 */
@Directive()
export abstract class ScanReceiptPageBase implements OnDestroy {
  protected readonly actions = inject(AppStateActions);
  protected readonly platform = inject(Platform);
  protected readonly barcodeScanner = inject(BarcodeScanner);
  protected readonly modals = new Modals();
  protected readonly visit = new PageVisit();
  protected readonly logger = new Logger('ScanReceiptPage');
  protected readonly claims = inject(ClaimsService);
  protected readonly util = inject(UtilService);
  private readonly dashboard = inject(DashboardService);
  private readonly punchh = inject(PunchhService);
  private readonly modalController = inject(ModalController);
  private readonly selectors = inject(AppStateSelectors);
  private readonly qrScanner = inject(QrScanner);
  private readonly brightness = inject(ScreenBrightness);
  private readonly browser = inject(DOCUMENT).defaultView?.navigator;
  private currentBrightness?: number;
  private form?: FormGroup<ReceiptControls>;

  /** Whether the scanner failed, so that the number must be typed. */
  readonly scannerNotSupported = signal(false);

  readonly punchhUser = toSignal(this.selectors.punchhUser);
  private readonly rewardsOnSale = toSignal(this.selectors.purchasableRewards);
  readonly purchasableRewards = computed(() => this.dashboard.sortRewards(this.rewardsOnSale() ?? [], true));

  /** If the member leaves the page, the claim continues, and its result appears on the next page. */
  protected readonly claiming = new PageWork(this.visit, exhaustMap);

  /** Created on first access, because a brand's `createForm` may use its own fields. */
  get receiptForm(): FormGroup<ReceiptControls> {
    return (this.form ??= this.createForm());
  }

  protected get barcodeNumber(): FormControl<string> {
    return this.receiptForm.controls.barcodeNumber;
  }

  ionViewWillEnter(): void {
    this.visit.begin();
    this.receiptForm.reset();
    void this.setBrightness().catch(ignoreLeft);
    this.preloadGifts(this.barcodeNumber, 'receipts');
    this.preloadGifts(this.receiptForm.controls.appCode, 'codes');
  }

  ionViewWillLeave(): void {
    if (this.currentBrightness) void this.brightness.set(this.currentBrightness);
    this.visit.end();
  }

  ngOnDestroy(): void {
    this.visit.end();
  }

  createForm(): FormGroup<ReceiptControls> {
    const validators = [Validators.required, Validators.maxLength(16)];
    return new FormGroup<ReceiptControls>({
      barcodeNumber: new FormControl('', { nonNullable: true, validators }),
      appCode: new FormControl('', { nonNullable: true }),
      locationId: new FormControl<string | null>(null, Validators.required),
    });
  }

  /** Sends the receipt. If the restaurant is missing, first opens the `finder`, if given. */
  submitBarcode(purchase: Purchase = {}): void {
    const { locationId } = this.receiptForm.controls;
    const isPlaceMissing = !locationId?.value && (purchase.locationRequired ?? true);
    if (this.barcodeNumber.valid && !isPlaceMissing) this.claiming.begin(() => this.claimPurchase(purchase));
    else if (this.barcodeNumber.valid && purchase.finder) void this.openLocationFinder(purchase.finder, purchase);
    else Object.values(this.receiptForm.controls).forEach((control) => control.markAsDirty());
  }

  async openLocationFinder(finder: ScreenLoader, purchase: Purchase = {}): Promise<void> {
    const modalMessage = 'Please select the location associated to your receipt.';
    const restaurant = await this.modals.ask<Restaurant>(finder, {
      label: 'Location',
      cssClass: 'scan-receipt-location-modal',
      props: { inModalView: true, showTabs: false, showSubtabs: false, modalMessage },
    });
    if (!restaurant) return;
    this.receiptForm.controls.locationId?.setValue(restaurant.extref);
    this.submitBarcode({ ...purchase, finder, restaurant });
  }

  async doRefresh(refresher?: { complete(): unknown }): Promise<void> {
    this.punchh.doRefresh();
    await refresher?.complete();
  }

  protected useScannedCode(code?: string): void {
    if (!code) return;
    this.barcodeNumber.setValue(code);
    this.submitBarcode();
  }

  /** Full brightness, so that the till can read codes. */
  protected async setBrightness(): Promise<void> {
    await this.readBrightness();
    if (this.currentBrightness) await this.brightness.set(1);
  }

  /** Reads the screen's brightness, to restore it when the member leaves. */
  protected async readBrightness(): Promise<void> {
    this.currentBrightness = (await this.visit.until(this.brightness.read())) ?? this.currentBrightness;
  }

  /** Outside production, shows the failure in an alert, because a phone's log isn't visible. */
  protected alertDevelopers(failure: unknown): void {
    if (!CoreEnvironment.production) alert(`${JSON.stringify(failure)} (this message will not be shown in production)`);
  }

  /** Loads the member's gifts while they type, before a claim. */
  protected preloadGifts(field: FormControl<string> | undefined, kind: 'receipts' | 'codes'): void {
    if (field) this.visit.follow(field.valueChanges.pipe(take(1)), () => this.claims.preloadGifts(kind));
  }

  protected handleErr(failure: unknown): Promise<boolean> {
    const { base } = claimRefusal(failure);
    const text = Array.isArray(base) ? base.join('') : this.util.extractErrorMessage(failure);
    return tellGuest(this.actions, { failure, title: "Sorry Something's Wrong", text, button: 'Ok' });
  }

  protected pause(): Promise<void> {
    return pause(PAUSE_MS);
  }

  /**
   * Only logs failures, because the claim is already accepted. The wallet needs the new balance, so load that first.
   */
  protected async reloadRewards(): Promise<void> {
    try {
      await this.actions.getPunchhUser();
      await Promise.all([this.actions.getWalletRewards(), this.actions.getPurchasableRewards()]);
    } catch (failure) {
      this.logger.error('The rewards could not be read after a claim', failure);
    }
  }

  private async claimCode(code: string): Promise<void> {
    try {
      await this.claims.claimCode(code);
    } catch (failure) {
      this.logger.error('The code was refused', failure);
      this.alertDevelopers(failure);
      return void this.handleErr(failure);
    }
    this.showSuccess('You earned some sprigs with the App Code Redemption!');
    this.receiptForm.controls.appCode?.reset();
  }

  private async claimPurchase({ restaurant, inModal }: Purchase): Promise<void> {
    const { barcodeNumber, locationId = null } = this.receiptForm.getRawValue();
    let earned: PointsEarned;
    try {
      earned = await this.claims.claimReceipt({
        bar_code: barcodeNumber,
        location_id: locationId,
        latitude: restaurant ? String(restaurant.latitude) : null,
        longitude: restaurant ? String(restaurant.longitude) : null,
      });
    } catch (failure) {
      if (inModal) await this.closeModal();
      this.receiptForm.controls.locationId?.reset();
      await this.pause();
      return void this.handleErr(failure);
    }
    if (inModal) await this.closeModal();
    this.barcodeNumber.reset();
    this.receiptForm.controls.locationId?.reset();
    this.showSuccess(`You earned ${earned.points_earned ?? 'your'} points!`);
  }

  private showSuccess(text: string): void {
    void tellGuest(this.actions, { title: STYLED_ALERT_TITLES.offerSuccess, text, button: 'Thanks' });
    void this.reloadRewards();
  }

  private async closeModal(): Promise<void> {
    await this.modalController.dismiss(false).catch((failure) => this.logger.error('No dialog to close', failure));
  }

  private reportScannerFailure(failure: unknown): void {
    this.logger.error('The scanner has failed', failure);
    this.scannerNotSupported.set(true);
    this.alertDevelopers(failure);
  }

  // For other brands.
  /**
   * Whether scanning is possible. On an iPhone only in Safari, because other browsers have no camera before iOS 14.3:
   * https://github.com/Fyrd/caniuse/issues/5760
   */
  canScanBarcode(): boolean {
    if (!CoreEnvironment.supportsBarcodeScanning) return false;
    if (CoreEnvironment.isMobileApp || !this.platform.is('ios')) return true;
    const { vendor = '', userAgent = '' } = this.browser ?? {};
    return vendor.includes('Apple') && !/CriOS|FxiOS/.test(userAgent);
  }

  async scanBarcode(): Promise<void> {
    if (!CoreEnvironment.isMobileApp) return this.openWebScannerModal();
    try {
      this.useScannedCode(await this.barcodeScanner.scan());
    } catch (failure) {
      this.reportScannerFailure(failure);
    }
  }

  async openWebScannerModal(): Promise<void> {
    const read = await this.modals.ask<string>(scanModal, { label: 'Scan Receipt', cssClass: 'scan-modal' });
    if (!read?.startsWith(SCAN_ERROR)) return this.useScannedCode(read);
    this.scannerNotSupported.set(true);
    void tellGuest(this.actions, { text: 'Your browser can’t scan barcodes here. Please type the number.' });
  }

  async scanQRCode(): Promise<void> {
    if (CoreEnvironment.isMobileApp) await this.qrScanner.open().catch((failure) => this.reportScannerFailure(failure));
  }

  submitAppCode(): void {
    const code = this.receiptForm.controls.appCode?.value;
    if (code) this.claiming.begin(() => this.claimCode(code));
  }
}
