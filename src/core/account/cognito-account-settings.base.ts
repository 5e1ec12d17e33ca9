import { Directive, inject } from '@angular/core';
import { askGuest, tellGuest } from '../facade/alerts';
import { texts } from '../i18n/texts';
import { CognitoUser } from '../models/credential.model';
import { MobileAppSettings } from '../models/device-settings.model';
import { LoyaltyContactProfile } from '../models/loyalty-contact-profile.model';
import { Restaurant } from '../models/restaurant.model';
import { PushPermissionState } from '../native/device';
import { CoreEnvironment } from '../settings/core-environment';
import { PushNotificationService } from '../shell/push-notification.service';
import { birthdayToSend } from '../util/account-form.validators';
import { AccountSettingsPageBase } from './account-settings-page.base';
import { CognitoService } from './cognito.service';
import { Preferences, PreferencesForm } from './preferences';
import { KnownProfile, ProfileFields, digitsOf } from './settings-profile';

/** The attributes of the user pool that are read here. */
type CognitoRecord = CognitoUser & Partial<Preferences> & { birthdate?: string };

/** A settings page that also supports platforms before version 5, where profiles are in a Cognito user pool. */
@Directive()
export abstract class CognitoAccountSettingsBase extends AccountSettingsPageBase {
  private readonly cognito = inject(CognitoService);
  private readonly push = inject(PushNotificationService);
  private readonly words = texts();

  override async submitContactOptions(): Promise<void> {
    this.handlePushServices().catch(() => undefined);
    await super.submitContactOptions();
  }

  /** On the phone, asks for a missing push permission if the member wants push messages. */
  async handlePushServices(): Promise<void> {
    const { mobileAppSettings } = this.state();
    const isWanted = this.contactOptionsForm()?.value.pushOptIn && !mobileAppSettings?.enablePushNotifications;
    if (!CoreEnvironment.isMobileApp || !isWanted) return;
    const answer = await this.push.requestPushPermissions();
    const enablePushNotifications = answer === PushPermissionState.granted;
    this.actions.setMobileAppSettings(new MobileAppSettings({ ...mobileAppSettings, enablePushNotifications }));
  }

  override doRefresh(refresher?: { complete(): unknown }): void {
    this.cognito.doRefresh();
    super.doRefresh(refresher);
  }

  protected override createContactOptionsForm(): Promise<PreferencesForm> {
    return CoreEnvironment.supportsAPIv5 ? super.createContactOptionsForm() : this.cognito.createContactOptionsForm();
  }

  protected override knownProfile(): KnownProfile {
    const { cognitoUser } = this.state();
    if (CoreEnvironment.supportsAPIv5) return super.knownProfile();
    const { phone_number: phone, zipcode: zipCode, birthdate: birthday } = (cognitoUser ?? {}) as CognitoRecord;
    return { ...super.knownProfile(), phone, zipCode, birthday };
  }

  protected override getUpdateUser(profile: Partial<ProfileFields>, options: Partial<Preferences>): object {
    return CoreEnvironment.supportsAPIv5 ? super.getUpdateUser(profile, options) : this.wholeProfile();
  }

  /** Contains all fields, because the user pool treats a missing one as `false`. */
  private wholeProfile(): LoyaltyContactProfile {
    const known = this.state().cognitoUser as CognitoRecord | null | undefined;
    const { firstname, lastname, contactdetails, zip, birthday } = this.settingsForm.getRawValue();
    const { optin, marketingsms, pushOptIn } = this.contactOptionsForm()?.getRawValue() ?? { ...known };
    return this.cognito.updateUser({
      firstname,
      lastname,
      emailaddress: this.state().authentication?.emailaddress,
      marketing_email_subscription: optin,
      marketing_pn_subscription: pushOptIn,
      contactnumber: digitsOf(contactdetails),
      birthday: birthdayToSend(birthday) ?? known?.birthdate,
      optin,
      marketingsms,
      zipcode: zip,
    });
  }

  // For other brands.

  async removeLocation(restaurant: Restaurant): Promise<void> {
    if (await this.deleteFavoriteModal(true)) await this.actions.deleteFavoriteLocation(restaurant);
  }

  /** Asks whether to remove a favourite, or says that the last one must stay. */
  async deleteFavoriteModal(isFree: boolean): Promise<boolean> {
    const button = this.words('Common.Labels.Ok');
    if (isFree) {
      return askGuest(this.actions, {
        title: this.words('Alert_Action.delete_fav_alert.title'),
        text: this.words('Alert_Action.delete_fav_alert.description'),
        button,
        closeButton: this.words('Common.Labels.Cancel'),
      });
    }
    const title = this.words('Location.favorite_location');
    await tellGuest(this.actions, { title, text: this.words('Location.must_have_favorite'), button });
    return false;
  }
}
