import { Component, inject } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { ActivatedRoute, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { tellGuest } from '../../../core/facade/alerts';
import { MParticleEventType } from '../../../core/native/mparticle';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { SeoService } from '../../../core/shell/seo.service';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { PointsEarned } from '../../../punchh/punchh-api.service';
import { ScanReceiptPageBase, claimRefusal } from '../../../punchh/scan-receipt-page.base';
import { MParticleService } from '../../analytics/mparticle.service';
import { FieldComponent } from '../../shared/field.component';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { PageBandComponent } from '../page-band.component';
import { acceptedClaim, refusedClaim } from './claim-report';

const DIGITS = 13;
const NOT_13_DIGITS = 'Barcode number must be exactly 13 digits.';
/** The alert waits until the page has come to rest. */
const PAUSE_MS = 250;

/** Zivar for a receipt, and offers for a promotion code. */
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
    SvgIconComponent,
  ],
})
export class CustomScanReceiptComponent extends ScanReceiptPageBase {
  private readonly trackedEvents = inject(EventStateActions);
  private readonly mParticle = inject(MParticleService);
  private readonly seo = inject(SeoService);
  private readonly route = inject(ActivatedRoute);

  protected readonly receiptMode = inject(Router).url.includes('submit-receipt');
  protected readonly barcodeNumber = new FormControl('', {
    nonNullable: true,
    validators: [Validators.required, Validators.minLength(DIGITS), Validators.maxLength(DIGITS)],
  });
  protected readonly offerCode = new FormControl('', { nonNullable: true, validators: Validators.required });
  protected readonly receiptForm = new FormGroup({ barcodeNumber: this.barcodeNumber });
  protected readonly offerCodeForm = new FormGroup({ offerCode: this.offerCode });
  protected readonly barcodeErrors = {
    required: 'Barcode number is required.',
    minlength: NOT_13_DIGITS,
    maxlength: NOT_13_DIGITS,
  };

  override ionViewWillEnter(): Promise<void> {
    this.barcodeNumber.reset();
    this.offerCode.reset();
    this.seo.addSeoData(this.route);
    return super.ionViewWillEnter();
  }

  protected onBarcodeChange(typed: string): void {
    const digits = typed.replace(/\D/g, '');
    if (digits !== typed) this.barcodeNumber.setValue(digits);
  }

  protected submitBarcode(): void {
    if (this.barcodeNumber.invalid) this.barcodeNumber.markAsDirty();
    else this.claiming.begin(() => this.claimReceipt(this.barcodeNumber.value));
  }

  protected submitOfferCode(): void {
    if (this.offerCode.invalid) this.offerCode.markAsDirty();
    else this.claiming.begin(() => this.claimOffer(this.offerCode.value));
  }

  private async claimReceipt(bar_code: string): Promise<void> {
    const body = { bar_code, location_id: null, latitude: null, longitude: null };
    let earned: PointsEarned;
    try {
      earned = await this.punchhApi.submitBarcodePunchh(body);
    } catch (failure) {
      await this.reportRefusal('receipt_submit', failure);
      void this.handleErr(failure);
      return this.barcodeNumber.reset();
    }
    this.trackedEvents.genericEvent(acceptedClaim('receipt_submit', earned.points_earned));
    void this.readRewardsAnew();
    await tellGuest(this.actions, {
      title: `Success! ${earned.points_earned ?? 'Your'} Zivar will be added to your account balance within 24 hours`,
      text: 'Barcode Successfully Redeemed',
      button: 'Close',
    });
    this.barcodeNumber.reset();
  }

  private async claimOffer(code: string): Promise<void> {
    let earned: PointsEarned;
    try {
      earned = await this.punchhApi.submitAppCodePunchh({ code });
    } catch (failure) {
      await this.reportRefusal('code_submit', failure);
      void this.handleErrOffer(failure);
      return this.offerCode.reset();
    }
    const [message] = [earned.code ?? []].flat();
    this.trackedEvents.genericEvent(acceptedClaim('code_submit', message || earned.points_earned));
    this.mParticle.logMParticleEvent('Unlocked Campaign', MParticleEventType.Other, { code });
    void this.readRewardsAnew();
    void tellGuest(this.actions, {
      title: 'Success!',
      text: message || 'Visit Perkwell to view the offer details.',
      isPlainText: true,
      button: 'Enter Another Code',
      hasCloseButton: true,
    }).then(() => this.offerCode.reset());
  }

  private handleErrOffer(failure: unknown): Promise<boolean> {
    const text = claimRefusal(failure).code ?? 'Either that code is invalid or you have reached your redemption limit.';
    const title = "Shoot... That didn't work";
    return tellGuest(this.actions, { title, text, isPlainText: true, button: 'Try Another Code' });
  }

  private reportRefusal(event: 'receipt_submit' | 'code_submit', failure: unknown): Promise<void> {
    this.trackedEvents.genericEvent(refusedClaim(event, failure, this.util.extractErrorMessage(failure)));
    return new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
  }
}
