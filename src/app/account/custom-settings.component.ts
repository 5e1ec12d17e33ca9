/*
 * Lets members edit their profile and contact options, and remove saved favorites. Loading and
 * saving happen in the base class, which calls the two update handlers here with the outcome. A
 * successful save is copied to the analytics service before the member is told, while a failed one
 * only opens an alert. The remaining methods turn saved items and dates into text for the
 * template.
 */
import { Component, ViewEncapsulation, computed, inject } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { Platform } from '@ionic/angular/platform';
import { CognitoAccountSettingsBase } from '../../core/account/cognito-account-settings.base';
import { askGuest, tellGuest } from '../../core/facade/alerts';
import { texts } from '../../core/i18n/texts';
import { ValidateLocationsListPipe } from '../../core/locations/validate-locations-list.pipe';
import { UserBillingAccount } from '../../core/models/billing.model';
import { Restaurant } from '../../core/models/restaurant.model';
import { MParticleEventType } from '../../core/native/mparticle';
import { LoyaltyProviderType } from '../../core/settings/provider-kinds';
import { BusyDirective } from '../../core/shell/busy.directive';
import { FAVORITE_REMOVAL } from '../../core/shell/restaurant-heart';
import { SeoService } from '../../core/shell/seo.service';
import { SendsDirective } from '../../core/shell/sends.directive';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { monthAndDay } from '../../core/util/account-form.validators';
import { DigitsDirective } from '../../core/util/digits.directive';
import { isWithoutResponse, orderingFailure } from '../../core/util/ordering-failure';
import { PricePipe } from '../../core/util/price.pipe';
import { CustomAnalyticsService } from '../analytics/custom-analytics.service';
import { MParticleService } from '../analytics/mparticle.service';
import { CompanyPages } from '../settings/company-pages';
import { Environment } from '../settings/environment';
import { RadarService } from '../shared/arrival/radar.service';
import { AutofillDirective } from '../shared/autofill.directive';
import { cardIcon } from '../shared/card-icon';
import { FailedLoadComponent } from '../shared/failed-load.component';
import { FieldComponent } from '../shared/field.component';
import { HeartComponent } from '../shared/heart.component';
import { PullDownComponent } from '../shared/pull-down.component';
import { CustomFooterComponent } from '../shell/custom-footer.component';
import { ChangePasswordComponent } from './change-password.component';
import { profileReport } from './profile-report';
import { SavedListComponent } from './saved-list.component';

/** The member's account page: profile, contact preferences, password and saved items. */
@Component({
  selector: 'app-custom-settings',
  templateUrl: './custom-settings.component.html',
  styleUrl: './custom-settings.component.css',
  encapsulation: ViewEncapsulation.None,
  imports: [
    AutofillDirective,
    BusyDirective,
    ChangePasswordComponent,
    PricePipe,
    CustomFooterComponent,
    DigitsDirective,
    FailedLoadComponent,
    FieldComponent,
    HeartComponent,
    IonContent,
    PullDownComponent,
    ReactiveFormsModule,
    SavedListComponent,
    SendsDirective,
    SvgIconComponent,
    ValidateLocationsListPipe,
  ],
})
export class CustomSettingsComponent extends CognitoAccountSettingsBase {
  private readonly mParticle = inject(MParticleService);
  private readonly analytics = inject(CustomAnalyticsService);
  private readonly radar = inject(RadarService);
  private readonly seo = inject(SeoService);
  private readonly route = inject(ActivatedRoute);
  private readonly platform = inject(Platform);

  protected readonly isApp = !!Environment.isMobileApp;
  /**
   * Both conditions are needed, because Ionic also reports ios or android for a browser on a
   * phone.
   */
  protected readonly isPhone = this.isApp && (this.platform.is('ios') || this.platform.is('android'));
  /**
   * The zip code is asked for only with this loyalty provider.
   */
  protected readonly asksZip = Environment.loyaltyProvider === LoyaltyProviderType.PUNCHH;
  protected readonly cancelLink = CompanyPages.privacyRequest;
  protected readonly errors = errorTexts();
  /** Whether the lists have their final height. What follows them appears then, so that "Log Out" never moves. */
  protected readonly hasLists = computed(
    () => !this.lists.isRunning() || !!(this.billingAccounts() && this.addresses() && this.favoriteLocations()),
  );

  /**
   * Held as a field because a template can only reach members of its class, not imported
   * functions.
   */
  protected readonly displayDate = monthAndDay;

  ionViewWillEnter(): void {
    this.seo.addSeoData(this.route);
  }

  reformatDate(event: Event, name: string): void {
    this.dashboard.reformatDate(event, this.settingsForm as FormGroup, name, true);
  }

  /** Opens the phone's settings for this app. */
  toggleInAppPush(): void {
    // A rejected request is dropped on purpose, so that it doesn't end as an unhandled rejection.
    this.radar.requestLocationPermissionsSettings().catch(() => undefined);
  }

  /**
   * Removes a favorite in three steps: ask, delete, report. Stopping at either of the first two
   * leaves the analytics untouched.
   */
  async clickHeartFavorite(restaurant: Restaurant): Promise<void> {
    const isSure = await askGuest(this.actions, {
      ...FAVORITE_REMOVAL,
      button: this.text('Confirm'),
      closeButton: this.text('Cancel'),
    });
    if (!isSure) return;
    // A falsy result means that the restaurant wasn't removed, so no removal may be reported.
    if (!(await this.deleteFavoriteLocation(restaurant))) return;
    this.setAccountLastUpdated();
    void this.mParticle.sendFavoriteLocationToMP(restaurant, false);
    this.analytics.favoriteEvent('favorite_remove', restaurant.name, 'location', 'Account page');
  }

  setAccountLastUpdated(): void {
    // The time is sent as ISO text in UTC, whatever the time zone of the device.
    this.mParticle.setUserAttribute('account_last_updated', new Date().toISOString());
  }

  protected override handleUpdateUserSuccess(): void {
    // The raw value also contains disabled fields, which the plain value would omit. The birthday
    // comes after the spread, so the one from the known profile, cut to month and day, replaces
    // what the form holds.
    const profile = { ...this.settingsForm.getRawValue(), birthday: monthAndDay(this.knownProfile().birthday) };
    const options = this.contactOptionsForm();
    const report = profileReport(profile, options?.saved());
    // The same report is used twice: entry by entry as attributes of the user, and then as a whole
    // with the event.
    for (const [name, value] of Object.entries(report)) this.mParticle.setUserAttribute(name, value);
    this.mParticle.logMParticleEvent('Update User', MParticleEventType.Other, report);
    this.setAccountLastUpdated();
    // If another box was changed meanwhile, it is saved next. Don't show an alert yet, because it would hide a failure.
    const isLast = !Object.keys(options?.changes() ?? {}).length;
    // Without a form for contact options there are no changes to count, so the alert appears at
    // once.
    if (isLast) void tellGuest(this.actions, { title: 'Account information saved successfully' });
  }

  protected override handleUpdateUserError(failure: unknown): void {
    // A lost connection has its own text.
    const text = orderingFailure(failure, isWithoutResponse(failure) ? undefined : this.errors.general).message;
    const title = 'Account update failed';
    void tellGuest(this.actions, { failure, title, text, button: 'OK', hasCloseButton: true });
  }

  /** Returns `null` while the list is loading, so that a placeholder is shown; 0 if it didn't load. */
  protected countOf(list?: unknown[] | null): number | null {
    // A list of three gives 3 and an empty one 0, because the fallback applies only to null or
    // undefined. Without a list, the result is 0 after a failed load and null otherwise.
    return list?.length ?? (this.lists.hasFailed() ? 0 : null);
  }

  protected iconOf({ cardtype }: UserBillingAccount): string {
    // An account without a card type is treated as a gift card, as in the name below.
    return cardIcon(cardtype, cardtype ? 'payments-32' : 'giftcard-32');
  }

  protected nameOf({ cardtype, cardsuffix }: UserBillingAccount): string {
    // A type of Visa with the suffix 1234 becomes "Visa (Ending in 1234)". With neither of them,
    // the result is just "Gift Card".
    return `${cardtype ?? 'Gift Card'}${cardsuffix ? ` (Ending in ${cardsuffix})` : ''}`;
  }

  protected removalOf({ description }: UserBillingAccount): string {
    // Turns "Visa x-1234" into "Remove saved Visa ending in 1234". Only the first "x-" is
    // replaced. An empty description falls back to "payment method" just like a missing one, which
    // is why this is || and not ??.
    return `Remove saved ${description?.replace('x-', 'ending in ') || 'payment method'}`;
  }
}

/**
 * Groups the messages by field and then by the name of the validation error. The general text is
 * the exception: it belongs to no field and is used when a save fails. An empty zip code and one
 * that is too short share a message.
 */
function errorTexts() {
  const text = texts('Error');
  const zip = text('zipcode_required');
  const invalidChar = text('other_forms.invalid_character');
  return {
    firstname: {
      required: text('required_input.first_name_required'),
      maxlength: text('other_forms.first_name_max'),
      invalidChar,
    },
    lastname: {
      required: text('required_input.last_name_required'),
      maxlength: text('other_forms.last_name_max'),
      invalidChar,
    },
    phone: { required: 'Phone Required!', minlength: text('phone.phone_length_min') },
    zip: { required: zip, minlength: zip },
    birthday: { dateInvalid: text('invalid_format') },
    general: text('generic_error_message'),
  };
}
