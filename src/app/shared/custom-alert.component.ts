import { Component, ElementRef, computed, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { AlertModalBase } from '../../core/shell/alert-modal.base';
import { STYLED_ALERT_TITLES } from '../../core/shell/alert-words';
import { CmsDataDirective } from '../../core/shell/cms-data.directive';
import { SendsDirective } from '../../core/shell/sends.directive';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { CloseButtonComponent } from './close-button.component';
import { FieldComponent } from './field.component';

/** The imports of the alert's template, also for alerts that use the template with their own texts. */
export const ALERT_PARTS = [
  CloseButtonComponent,
  CmsDataDirective,
  FieldComponent,
  ReactiveFormsModule,
  RouterLink,
  SendsDirective,
  SvgIconComponent,
  TranslatePipe,
];

/** The brand's alert. Recognises some alerts by their texts, and gives them a special design. */
@Component({
  selector: 'app-custom-alert',
  templateUrl: './custom-alert.component.html',
  styleUrl: './custom-alert.component.css',
  imports: ALERT_PARTS,
})
export class CustomAlertComponent extends AlertModalBase {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef);

  protected readonly isBarcodeSuccess = computed(
    () => this.lines().length === 1 && this.lines()[0] === STYLED_ALERT_TITLES.barcodeRedeemed,
  );
  protected readonly isOfferSuccess = computed(() => this.content().title === STYLED_ALERT_TITLES.offerSuccess);
  protected readonly isOfferFailure = computed(() => this.content().title === STYLED_ALERT_TITLES.offerFailure);
  protected readonly isOfferSelection = computed(() => this.content().title === STYLED_ALERT_TITLES.offerSelection);
  protected readonly isAccountCreatedSuccess = computed(
    () => this.content().subTitle === STYLED_ALERT_TITLES.accountCreated,
  );
  protected readonly isAccountMigratedWithRewardsSuccess = computed(
    () => this.content().subTitle === STYLED_ALERT_TITLES.accountMigrated,
  );
  /** For a new or migrated account, the subtitle only identifies the alert, and isn't shown. */
  protected readonly subTitle = computed(() =>
    this.isAccountCreatedSuccess() || this.isAccountMigratedWithRewardsSuccess() ? null : this.content().subTitle,
  );

  /** Alerts about a failed offer code or the choice of an offer's items have no icon. */
  protected readonly icon = computed(() => {
    if (this.isBarcodeSuccess()) return 'star-yellow-border';
    const isStarry =
      this.isOfferSuccess() || this.isAccountCreatedSuccess() || this.isAccountMigratedWithRewardsSuccess();
    if (isStarry) return 'three-stars';
    return this.isOfferFailure() || this.isOfferSelection() ? null : 'notifications-60';
  });

  ionViewDidEnter(): void {
    const { nativeElement } = this.host;
    // While the alert was opening, the guest may have reached a control.
    if (nativeElement.contains(document.activeElement)) return;
    (nativeElement.querySelector('input') ?? nativeElement.querySelector('button'))?.focus();
  }
}
