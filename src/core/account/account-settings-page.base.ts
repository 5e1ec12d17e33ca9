import { DestroyRef, Directive, OnInit, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormGroup } from '@angular/forms';
import { Router } from '@angular/router';
import { map, merge, switchMap } from 'rxjs';
import { MemberSession } from '../api/member-session.service';
import { askGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { ChangeQueue } from '../facade/queued.decorator';
import { texts } from '../i18n/texts';
import { UserBillingAccount } from '../models/billing.model';
import { ContactDetails, ContactOptions } from '../models/contact.model';
import { LoyaltyContactProfile } from '../models/loyalty-contact-profile.model';
import { Restaurant } from '../models/restaurant.model';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';
import { CoreEnvironment } from '../settings/core-environment';
import { DashboardService } from '../shell/dashboard.service';
import { formCheck } from '../shell/form-check';
import { PageVisit, PageWork } from '../shell/page-visit';
import { Saving } from '../shell/saving';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { memberKey } from '../state/member';
import { PhoneFormatter } from '../util/phone-formatter.service';
import { Preferences, PreferencesForm } from './preferences';
import { KnownProfile, ProfileFields, digitsOf, profileForm, profileUpdate } from './settings-profile';
import { SettingsService } from './settings.service';

/**
 * Shows a member's account and lets them change it. Input remains when the session is renewed, and is deleted when the
 * member signs out.
 */
@Directive()
export abstract class AccountSettingsPageBase implements OnInit {
  protected readonly selectors = inject(AppStateSelectors);
  protected readonly state = this.selectors.now;
  protected readonly actions = inject(AppStateActions);
  protected readonly router = inject(Router);
  protected readonly dashboard = inject(DashboardService);
  protected readonly settings = inject(SettingsService);
  private readonly session = inject(MemberSession);
  private readonly phones = inject(PhoneFormatter);
  protected readonly text = texts('Common.Labels');
  private readonly destroyed = inject(DestroyRef);
  private readonly isReady = formCheck();
  private readonly visit = new PageVisit();
  private readonly saves = new ChangeQueue();
  private member: string | null = null;

  readonly authentication = toSignal(this.selectors.authentication, { requireSync: true });
  readonly billingAccounts = toSignal(this.selectors.billingAccounts, { requireSync: true });
  readonly favoriteLocations = toSignal(this.selectors.favoriteLocations, { requireSync: true });
  readonly addresses = toSignal(
    this.selectors.addresses.pipe(map((list) => list && this.settings.filterDuplicateAddresses(list))),
    { requireSync: true },
  );
  /** Loads the three lists above. */
  readonly lists = new PageWork(this.visit, switchMap);

  readonly settingsForm = profileForm();
  /** `null` until the member's preferences are loaded. Otherwise a wrong default could be saved. */
  readonly contactOptionsForm = signal<PreferencesForm | null>(null);
  readonly optionsLoad = new PageWork(this.visit, switchMap);
  readonly saving = new Saving();
  /** Saves a checkbox without blocking the page, so that the next one can be ticked. */
  readonly optionsSaving = new Saving();

  readonly accountRemoval = new Saving();
  readonly addressRemoval = new Saving();
  readonly favoriteRemoval = new Saving();

  ngOnInit(): void {
    this.destroyed.onDestroy(() => this.visit.end());
    const { authentication, contactDetails, cognitoUser } = this.selectors;
    const records = merge(authentication, contactDetails, cognitoUser).pipe(takeUntilDestroyed(this.destroyed));
    records.subscribe(() => this.showMember());
  }

  /** Saves changes of the profile and the preferences. */
  async submit(): Promise<void> {
    if (!this.isReady(this.settingsForm)) return;
    await this.saving.run(() => this.saves.add(() => this.save()));
  }

  /**
   * Saves a ticked checkbox and all other changes. Saves are queued, so that the last tick wins. If the profile is
   * invalid, the checkbox is reset.
   */
  async submitContactOptions(): Promise<void> {
    const form = this.contactOptionsForm();
    if (!form) return;
    if (!this.isReady(this.settingsForm)) return form.restore();
    await this.saves.add(async () => {
      if (Object.keys(form.changes()).length) await this.optionsSaving.run(() => this.save());
    });
  }

  async onDeleteBillingAccount(account: UserBillingAccount): Promise<void> {
    if (await this.confirmRemoval('Payment_Method')) await this.deleteBillingAccount(account);
  }

  async deleteBillingAccount(account: UserBillingAccount): Promise<void> {
    await this.accountRemoval.run(() => this.actions.deleteUserBillingAccount(account));
  }

  async onDeleteUserDeliveryAddress(address: UserDeliveryAddress): Promise<void> {
    if (await this.confirmRemoval('Address')) await this.deleteUserDeliveryAddress(address);
  }

  async deleteUserDeliveryAddress(address: UserDeliveryAddress): Promise<void> {
    await this.addressRemoval.run(() => this.actions.deleteUserDeliveryAddress(address));
  }

  /** Returns whether the restaurant was removed. */
  deleteFavoriteLocation(restaurant: Restaurant): Promise<boolean> {
    return this.favoriteRemoval.run(() => this.actions.deleteFavoriteLocation(restaurant));
  }

  handleOnLogout(): Promise<void> {
    return this.dashboard.handleOnLogout();
  }

  /** Reloads the lists. Completes the refresher without waiting for them. */
  doRefresh(refresher?: { complete(): unknown }): void {
    this.loadLists(true);
    refresher?.complete();
  }

  /** Loads the member's preferences. */
  protected loadContactOptions(): void {
    const { member } = this;
    this.optionsLoad.begin(async () => {
      const form = await this.createContactOptionsForm();
      if (member === this.member) this.contactOptionsForm.set(form);
    });
  }

  protected createContactOptionsForm(): Promise<PreferencesForm> {
    return this.settings.createContactOptionsForm();
  }

  protected knownProfile(): KnownProfile {
    const { authentication, contactDetails } = this.state();
    return { ...authentication, phone: authentication?.phone ?? contactDetails?.contactdetails };
  }

  /** The request to save changes. Before version 5, the platform needed all fields. */
  protected getUpdateUser(profile: Partial<ProfileFields>, options: Partial<Preferences>): object {
    if (CoreEnvironment.supportsAPIv5) return profileUpdate(profile, options);
    const { firstname, lastname, contactdetails } = this.settingsForm.getRawValue();
    const emailaddress = this.state().authentication?.emailaddress;
    return new LoyaltyContactProfile({ firstname, lastname, emailaddress, contactnumber: digitsOf(contactdetails) });
  }

  /** Called after a save, for brands that show or report more. */
  protected handleUpdateUserSuccess?(): void;
  /** Called after a failed save, when the forms are already reset. */
  protected handleUpdateUserError?(failure: unknown): void;

  private showMember(): void {
    const member = memberKey(this.state().authentication);
    if (member === this.member) return this.settingsForm.follow(this.fields());
    this.member = member;
    this.contactOptionsForm.set(null);
    this.settingsForm.restore(this.fields());
    if (!member) {
      void this.routeUserOnLogout();
      return;
    }
    // Shows a missing phone number at once, because nothing can be saved without it.
    this.settingsForm.controls.contactdetails.markAsDirty();
    this.loadLists();
    this.loadContactOptions();
  }

  private fields(): ProfileFields {
    const { firstname, lastname, phone, zipCode } = this.knownProfile();
    return {
      firstname: firstname ?? '',
      lastname: lastname ?? '',
      contactdetails: this.phones.format(phone) ?? '',
      zip: zipCode ?? '',
      birthday: '',
    };
  }

  private loadLists(force = false): void {
    const { actions } = this;
    this.lists.begin(() =>
      Promise.all([
        actions.getUserBillingAccounts(),
        actions.getUserAddresses(force),
        actions.getUserFavoriteLocations(force),
      ]),
    );
    for (const read of [actions.getContactOptions(), actions.getContactDetails()]) read.catch(() => undefined);
  }

  private async save(): Promise<void> {
    const options = this.contactOptionsForm();
    try {
      await this.session.whileSignedIn(() => this.send(this.settingsForm.takeChanges(), options?.takeChanges() ?? {}));
    } catch (failure) {
      this.settingsForm.restore();
      options?.restore();
      this.handleUpdateUserError?.(failure);
      throw failure;
    }
    options?.accept();
    this.handleUpdateUserSuccess?.();
  }

  private async send(profile: Partial<ProfileFields>, options: Partial<Preferences>): Promise<void> {
    await this.actions.updateUser(this.getUpdateUser(profile, options));
    if (CoreEnvironment.supportsAPIv5) return;
    // The older platform stores phone number and preferences separately.
    const contactdetails = digitsOf(profile.contactdetails);
    if (contactdetails) await this.actions.updateContactDetails(new ContactDetails({ contactdetails }));
    const { optin, marketingsms } = options;
    if (Object.keys(options).length) {
      await this.actions.updateContactOptions(new ContactOptions({ optin, sms_opt_in: marketingsms }));
    }
  }

  private confirmRemoval(what: 'Payment_Method' | 'Address'): Promise<boolean> {
    return askGuest(this.actions, {
      title: this.text(`Remove_${what}`),
      text: this.text(`Remove_${what}_Description`),
      button: this.text('Remove'),
      closeButton: this.text('Cancel'),
    });
  }

  routeUserOnLogout(): Promise<boolean> {
    return this.router.navigateByUrl('/');
  }

  // For other brands.

  /** For pages that first show the profile read-only. */
  readonly settingsEditMode = signal(false);

  toggleSettingsEditMode(): void {
    this.settingsEditMode.update((isEditing) => !isEditing);
  }

  formatExpiration(date: string): string {
    return this.dashboard.formatExpiration(date);
  }

  reformatBday(event: Event): void {
    this.dashboard.reformatBday(event, this.settingsForm as FormGroup);
  }

  openEmail(link?: string): Promise<void> {
    return this.settings.openEmail(link);
  }
}
