import { DOCUMENT, Directive, OnDestroy, inject, signal } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { Platform } from '@ionic/angular/platform';
import { tellGuest } from '../core/facade/alerts';
import { AppStateActions } from '../core/facade/app-state-actions.service';
import { BarcodeScanner } from '../core/native/barcode-scanner.adapter';
import { QrScanner } from '../core/native/qr-scanner.adapter';
import { ScreenBrightness } from '../core/native/screen-brightness.adapter';
import { CoreEnvironment } from '../core/settings/core-environment';
import { Modals } from '../core/shell/modals';
import { PageVisit } from '../core/shell/page-visit';
import { Logger } from '../core/util/logger.service';
import { SCAN_ERROR } from './scan-modal/web-scanner';

/** What a member tells of a receipt, or the code that she has. A brand may ask for less. */
export interface ReceiptControls {
  barcodeNumber: FormControl<string>;
  appCode?: FormControl<string>;
  /** The restaurant of the purchase, by the number that the loyalty program knows it by. */
  locationId?: FormControl<string | null>;
}

const scanModal = () =>
  import('./scan-modal/punchh-scan-modal.component').then((file) => file.PunchhScanModalComponent);

/** The form for a receipt, and what the device does for it: cameras fill it in, and the screen is bright meanwhile. */
@Directive()
export abstract class ScanReceiptDeviceBase implements OnDestroy {
  protected readonly actions = inject(AppStateActions);
  protected readonly platform = inject(Platform);
  protected readonly barcodeScanner = inject(BarcodeScanner);
  protected readonly modals = new Modals();
  protected readonly visit = new PageVisit();
  protected readonly logger = new Logger('ScanReceiptPage');
  private readonly qrScanner = inject(QrScanner);
  private readonly brightness = inject(ScreenBrightness);
  private readonly browser = inject(DOCUMENT).defaultView?.navigator;
  private currentBrightness?: number;

  readonly receiptForm = this.createForm();
  protected readonly barcodeNumber = this.receiptForm.controls.barcodeNumber;
  /** Set once a scanner could not start or read: then the number has to be typed. */
  readonly scannerNotSupported = signal(false);

  abstract submitBarcode(): void;

  ionViewWillEnter(): void {
    this.receiptForm.reset();
    void this.setBrightness();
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

  /** Whether a scan may be offered. Of the browsers on an iPhone only its own can use the camera. */
  canScanBarcode(): boolean {
    if (!CoreEnvironment.supportsBarcodeScanning) return false;
    if (CoreEnvironment.isMobileApp || !this.platform.is('ios')) return true;
    const { vendor = '', userAgent = '' } = this.browser ?? {};
    return vendor.includes('Apple') && !/CriOS|FxiOS/.test(userAgent);
  }

  async scanBarcode(): Promise<void> {
    if (!CoreEnvironment.isMobileApp) return this.openWebScannerModal();
    try {
      this.takeScanned(await this.barcodeScanner.scan());
    } catch (failure) {
      this.scannerFailed(failure);
    }
  }

  async openWebScannerModal(): Promise<void> {
    const read = await this.modals.ask<string>(scanModal, { label: 'Scan Receipt', cssClass: 'scan-modal' });
    if (!read?.startsWith(SCAN_ERROR)) return this.takeScanned(read);
    this.scannerNotSupported.set(true);
    void tellGuest(this.actions, { text: 'Your browser can’t scan barcodes here. Please type the number.' });
  }

  async scanQRCode(): Promise<void> {
    if (CoreEnvironment.isMobileApp) await this.qrScanner.open().catch((failure) => this.scannerFailed(failure));
  }

  protected takeScanned(code?: string): void {
    if (!code) return;
    this.barcodeNumber.setValue(code);
    this.submitBarcode();
  }

  /** As bright as it gets, so that the till can read it. */
  protected async setBrightness(): Promise<void> {
    await this.readBrightness();
    if (this.currentBrightness) await this.brightness.set(1);
  }

  /** What the screen gets back when she leaves. Who has left before it was known has nothing to get back. */
  protected async readBrightness(): Promise<void> {
    this.currentBrightness = (await this.visit.until(this.brightness.read())) ?? this.currentBrightness;
  }

  /** On a phone nobody sees the log. */
  protected tellDevelopers(failure: unknown): void {
    if (!CoreEnvironment.production) alert(`${JSON.stringify(failure)} (this message will not be shown in production)`);
  }

  private scannerFailed(failure: unknown): void {
    this.logger.error('The scanner has failed', failure);
    this.scannerNotSupported.set(true);
    this.tellDevelopers(failure);
  }
}
