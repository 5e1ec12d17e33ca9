/*
 * Takes a typed or scanned barcode, or a typed promotion code, checks it in a form control and
 * claims it through the loyalty service. Both ways run alike: the submit method stops an invalid
 * value, `claiming` runs the claim, and then the outcome is tracked, the field is emptied and an
 * alert tells the guest. After a success, the rewards are reloaded as well. A scan only fills the
 * barcode field, so submitting it passes the same checks as typed digits.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { ActivatedRoute, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { of } from 'rxjs';
import { tellGuest } from '../../../core/facade/alerts';
import { MParticleEventType } from '../../../core/native/mparticle';
import { STYLED_ALERT_TITLES } from '../../../core/shell/alert-words';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { SeoService } from '../../../core/shell/seo.service';
import { SendsDirective } from '../../../core/shell/sends.directive';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { isRefusal, orderingFailure } from '../../../core/util/ordering-failure';
import { PointsEarned } from '../../../punchh/punchh-api.service';
import { ReceiptControls, ScanReceiptPageBase, claimRefusal } from '../../../punchh/scan-receipt-page.base';
import { MParticleService } from '../../analytics/mparticle.service';
import { Environment } from '../../settings/environment';
import { FieldComponent } from '../../shared/field.component';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { PageBandComponent } from '../page-band.component';
import { acceptedClaim, refusedClaim } from './claim-report';

const DIGITS = 13;
const NOT_13_DIGITS = 'Barcode number must be exactly 13 digits.';

/** Submits receipts and promotion codes, which give Zivar or offers. */
@Component({
  selector: 'app-custom-scan-receipt',
  templateUrl: './custom-scan-receipt.component.html',
  styleUrl: './custom-scan-receipt.component.css',
  imports: [
    BusyDirective,
    CustomFooterComponent,
    FieldComponent,
    IonContent,
    PageBandComponent,
    ReactiveFormsModule,
    SendsDirective,
    SvgIconComponent,
  ],
})
export class CustomScanReceiptComponent extends ScanReceiptPageBase {
  private readonly trackedEvents = inject(EventStateActions);
  private readonly mParticle = inject(MParticleService);
  private readonly seo = inject(SeoService);
  private readonly route = inject(ActivatedRoute);

  /**
   * Read once, when the page is created: `/rewards/submit-receipt` gives true,
   * `/rewards/submit-code` gives false.
   */
  protected readonly receiptMode = inject(Router).url.includes('submit-receipt');
  protected readonly isAndroid = !!Environment.isMobileApp && this.platform.is('android');
  protected readonly isIOS = !!Environment.isMobileApp && this.platform.is('ios');
  /**
   * Only Android waits for the scanner to become ready. Elsewhere, also on iOS, this stays false
   * and says nothing about the scanner.
   */
  protected readonly isScannerReady = toSignal(this.isAndroid ? this.barcodeScanner.isReady : of(false));

  protected readonly offerCode = new FormControl('', { nonNullable: true, validators: Validators.required });
  protected readonly offerCodeForm = new FormGroup({ offerCode: this.offerCode });
  /**
   * An empty barcode gets only the `required` text, because Angular's length validators skip empty
   * values. With 4 digits `minlength` applies, with 14 `maxlength`.
   */
  protected readonly barcodeErrors = {
    required: 'Barcode number is required.',
    minlength: NOT_13_DIGITS,
    maxlength: NOT_13_DIGITS,
  };

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Ionic can show a kept page again without creating it anew, so an old code has to be cleared
    // here. This comes before `preloadGifts`, which gets the same control, so that the reset can't
    // undo what happens there.
    this.offerCode.reset();
    this.preloadGifts(this.offerCode, 'codes');
    this.seo.addSeoData(this.route);
  }

  /** A receipt is submitted without its restaurant. */
  override createForm(): FormGroup<ReceiptControls> {
    const validators = [Validators.required, Validators.minLength(DIGITS), Validators.maxLength(DIGITS)];
    return new FormGroup<ReceiptControls>({ barcodeNumber: new FormControl('', { nonNullable: true, validators }) });
  }

  protected onBarcodeChange(typed: string): void {
    const digits = typed.replace(/\D/g, '');
    // Writes back only if something was removed: `12a34` becomes `1234`, while `1234` stays
    // untouched and causes no further change.
    if (digits !== typed) this.barcodeNumber.setValue(digits);
  }

  /** Scans the barcode into the field. The member submits it. */
  protected async scanLocalBarcode(): Promise<void> {
    try {
      // Permission comes first; without it the scanner isn't started and the field keeps its text.
      if (await this.barcodeScanner.requestCamera()) this.useScannedCode(await this.barcodeScanner.scan());
      else this.presentAlert();
    } catch (failure) {
      this.logger.error('The receipt was not scanned', failure);
    }
  }

  override submitBarcode(): void {
    // The claim is passed as a function, so nothing is sent until `claiming` runs it.
    if (this.barcodeNumber.invalid) this.barcodeNumber.markAsDirty();
    else this.claiming.begin(() => this.claimReceipt(this.barcodeNumber.value));
  }

  protected submitOfferCode(): void {
    if (this.offerCode.invalid) this.offerCode.markAsDirty();
    else this.claiming.begin(() => this.claimOffer(this.offerCode.value));
  }

  protected override useScannedCode(code?: string): void {
    if (!code) return;
    this.barcodeNumber.setValue(code);
    // `setValue` doesn't make a control dirty, so a scanned code has to be marked as if the guest
    // had typed it, for its error to show.
    this.barcodeNumber.markAsDirty();
  }

  /** Doesn't change the brightness, because the till scans nothing on this page. */
  protected override setBrightness(): Promise<void> {
    // Reading is still needed, because leaving the page sets the brightness to the value read
    // here.
    return this.readBrightness();
  }

  private presentAlert(): void {
    const text = 'Please grant camera permission to use the barcode scanner.';
    void tellGuest(this.actions, { title: 'Permission denied', text, ionAlert: true });
  }

  private async claimReceipt(bar_code: string): Promise<void> {
    const body = { bar_code, location_id: null, latitude: null, longitude: null };
    let earned: PointsEarned;
    // Only the claim itself is in the `try`, so an error in the steps after it isn't taken for a
    // refusal.
    try {
      earned = await this.claims.claimReceipt(body);
    } catch (failure) {
      await this.reportRefusal('receipt_submit', failure);
      // Not awaited, so the field is emptied without waiting for the guest to close the alert, and
      // closing it later doesn't erase a new entry.
      void this.handleErr(failure);
      return this.barcodeNumber.reset();
    }
    this.trackedEvents.genericEvent(acceptedClaim('receipt_submit', earned.points_earned));
    void this.reloadRewards();
    this.barcodeNumber.reset();
    // With 25 points the title starts with "Success! 25 Zivar", without a number with "Success!
    // Your Zivar". Zero counts as a number.
    void tellGuest(this.actions, {
      title: `Success! ${earned.points_earned ?? 'Your'} Zivar will be added to your account balance within 24 hours`,
      text: STYLED_ALERT_TITLES.barcodeRedeemed,
      button: 'Close',
    });
  }

  private async claimOffer(code: string): Promise<void> {
    let earned: PointsEarned;
    try {
      earned = await this.claims.claimCode(code);
    } catch (failure) {
      await this.reportRefusal('code_submit', failure);
      void this.handleErrOffer(failure);
      return this.offerCode.reset();
    }
    // `code` may be a text, a list or absent: `'A'` and `['A', 'B']` both give `'A'`, and an
    // absent one gives `undefined`.
    const [message] = [earned.code ?? []].flat();
    this.trackedEvents.genericEvent(acceptedClaim('code_submit', message || earned.points_earned));
    this.mParticle.logMParticleEvent('Unlocked Campaign', MParticleEventType.Other, { code });
    void this.reloadRewards();
    this.offerCode.reset();
    void tellGuest(this.actions, {
      title: STYLED_ALERT_TITLES.offerSuccess,
      text: message || 'Visit Perkwell to view the offer details.',
      isPlainText: true,
      button: 'Enter Another Code',
      hasCloseButton: true,
    });
  }

  /**
   * Prefers the reason from the loyalty program, then the fixed text if the code was refused, and
   * otherwise the text of the general failure.
   */
  private handleErrOffer(failure: unknown): Promise<boolean> {
    const isInvalid = 'Either that code is invalid or you have reached your redemption limit.';
    // Without a response, the code may be valid.
    const text = claimRefusal(failure).code ?? (isRefusal(failure) ? isInvalid : orderingFailure(failure).message);
    const title = STYLED_ALERT_TITLES.offerFailure;
    return tellGuest(this.actions, { failure, title, text, button: 'Try Another Code' });
  }

  private reportRefusal(event: 'receipt_submit' | 'code_submit', failure: unknown): Promise<void> {
    // The event is sent before the pause; the callers open their alert only after it.
    this.trackedEvents.genericEvent(refusedClaim(event, failure, this.util.extractErrorMessage(failure)));
    return this.pause();
  }
}
