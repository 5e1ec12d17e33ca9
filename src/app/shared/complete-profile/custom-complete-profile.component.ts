import { Component, DestroyRef, OnInit, computed, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { distinctUntilChanged, filter, map, merge, skip } from 'rxjs';
import { askGuest } from '../../../core/facade/alerts';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { modalCloser } from '../../../core/shell/modal-closer';
import { Saving } from '../../../core/shell/saving';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { GenericTrackingEvent } from '../../../core/state/event.models';
import { LocalAppStateActions } from '../../../core/state/local-app-state-actions.service';
import { LocalAppStateSelectors } from '../../../core/state/local-app-state-selectors.service';
import { asMember, memberRecord } from '../../../core/state/member';
import { MParticleService } from '../../analytics/mparticle.service';
import { CompleteProfileModes as Modes } from './complete-profile-modes';
import { ConfirmCodeComponent } from './confirm-code.component';
import { MemberWelcome } from './member-welcome.service';
import { MissingProfileComponent } from './missing-profile.component';

/** Icon and texts of each mode. The message about the confirmation code is in its own component. */
const SCREENS: Record<Modes, { icon?: string; heading: string; message?: string }> = {
  [Modes.CODE_CONFIRMATION]: { icon: 'email-32', heading: 'almost_done' },
  [Modes.ZIPCODE]: {
    icon: 'three-stars',
    heading: 'zip_code_confirmation_header',
    message: 'zip_code_confirmation_subheader',
  },
  [Modes.PHONE_NUMBER]: {
    icon: 'three-stars',
    heading: 'zip_code_confirmation_header',
    message: 'phone_number_confirmation_subheader',
  },
  [Modes.TERMS]: { heading: 'terms_accept_confirmation_header', message: 'terms_accept_confirmation_subheader' },
};

/** Asks a new member for the confirmation code, or any member for missing data. Back doesn't close this dialog. */
@Component({
  selector: 'app-custom-complete-profile',
  templateUrl: './custom-complete-profile.component.html',
  imports: [ConfirmCodeComponent, MissingProfileComponent, SvgIconComponent, TranslatePipe],
})
export class CustomCompleteProfileComponent implements OnInit {
  readonly mode = input(Modes.CODE_CONFIRMATION);

  private readonly actions = inject(AppStateActions);
  private readonly selectors = inject(AppStateSelectors);
  private readonly localActions = inject(LocalAppStateActions);
  private readonly events = inject(EventStateActions);
  private readonly mParticle = inject(MParticleService);
  private readonly router = inject(Router);
  private readonly welcome = inject(MemberWelcome);
  private readonly destroyRef = inject(DestroyRef);
  private readonly close = modalCloser({ insists: true });
  private readonly isSSOSignUp = !!inject(LocalAppStateSelectors).now().signingUpWithSSO;
  private readonly date = new Date().toISOString();
  private isClosing = false;

  readonly saving = new Saving();
  protected readonly isCode = computed(() => this.mode() === Modes.CODE_CONFIRMATION);
  protected readonly screen = computed(() => SCREENS[this.mode()]);

  ngOnInit(): void {
    this.destroyRef.onDestroy(() => this.localActions.setSigningUpWithSSO(false));
    if (this.isCode()) return;
    const known = this.selectors.cognitoUser.pipe(filter((user) => this.mode() === Modes.ZIPCODE && !!user?.zipcode));
    known.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => this.greetOlderMember());
    // The member may sign out in another tab, or complete the profile there, which includes accepting the terms.
    const records = memberRecord(this.selectors);
    const signOuts = records.pipe(filter((member) => !member));
    const completions = records.pipe(
      map((member) => asMember(member)?.termsAcceptDate ?? null),
      distinctUntilChanged(),
      skip(1),
      filter(() => !this.saving.isRunning()),
    );
    merge(signOuts, completions)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.leave());
  }

  /** Reports the accepted terms and closes the dialog. Then welcomes the member, unless only the terms were missing. */
  async finish(): Promise<void> {
    this.mParticle.setUserAttribute('accepted_digital_TandC_date', this.date);
    this.mParticle.setUserAttribute('accepted_digital_TandC', 'true');
    if (!(await this.leave()) || this.mode() === Modes.TERMS) return;
    await this.welcome.showSignUpSuccessModal({ isSSOSignUp: this.isSSOSignUp });
  }

  /** Lets the member sign in, because the confirmation code was correct, but the automatic sign-in has failed. */
  async openSignIn(): Promise<void> {
    if (await this.leave()) await this.welcome.loginRedirectModal();
  }

  /** Continues as a guest. If only data was missing, first signs the member out. */
  async dismissModal(): Promise<void> {
    const { url } = this.router;
    const isAtAccount = url.includes('account');
    if (this.isCode()) {
      if ((await this.leave()) && isAtAccount) await this.router.navigateByUrl('/');
      return;
    }
    if (!(await this.confirmEmptyBag())) return;
    void this.actions.clearAuthentication();
    const page = this.welcome.lastPage() ?? '/';
    this.events.genericEvent(
      new GenericTrackingEvent({
        event: 'loyalty_registration_modal_continue_as_guest',
        category: 'loyalty_registration_modal',
        action: 'continue_as_guest',
        params: {},
      }),
    );
    await this.leave();
    if (isAtAccount) await this.router.navigateByUrl(page);
  }

  private async greetOlderMember(): Promise<void> {
    const isNew = this.isSSOSignUp || /signup|confirmation/.test(this.router.url);
    if (!(await this.leave())) return;
    await this.welcome.showSignUpSuccessModal({ isMigrated: !isNew, isSSOSignUp: this.isSSOSignUp });
  }

  /** Returns whether this call has closed the dialog, so that only one caller continues. */
  private async leave(): Promise<boolean> {
    if (this.isClosing) return false;
    this.isClosing = true;
    await this.close();
    return true;
  }

  /** Asks the member first, because the sign-out empties the bag. */
  private async confirmEmptyBag(): Promise<boolean> {
    if (!this.selectors.now().basket?.products.length) return true;
    return askGuest(this.actions, {
      title: 'Continue as Guest',
      text: 'This signs you out and empties your bag.',
      button: 'Empty Bag',
      closeButton: 'Cancel',
      ionAlert: false,
    });
  }
}
