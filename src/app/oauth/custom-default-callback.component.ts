import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Params } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { Platform } from '@ionic/angular/platform';
import { distinctUntilChanged, filter, timer } from 'rxjs';
import { SsoCallbackPageBase } from '../../core/account/sso-callback-page.base';
import { User } from '../../core/models/user.model';
import { MParticleEventType } from '../../core/native/mparticle';
import { SsoProviderType } from '../../core/settings/provider-kinds';
import { BusyDirective } from '../../core/shell/busy.directive';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { memberKey } from '../../core/state/member';
import { takeSignInMarker } from '../../core/util/sign-in-marker';
import { MParticleService } from '../analytics/mparticle.service';
import { Environment } from '../settings/environment';
import { SocialSignIn } from '../shared/social-sign-in.service';

/** How long the page waits for the data of the sign-in. After that, the guest must sign in again. */
const PATIENCE_MS = 7000;

/** The page to which a sign-in with another service returns. */
@Component({
  selector: 'app-custom-default-callback',
  template: '<ion-content [busy]="true" />',
  imports: [BusyDirective, IonContent],
})
export class CustomDefaultCallbackComponent extends SsoCallbackPageBase {
  private readonly social = inject(SocialSignIn);
  private readonly mParticle = inject(MParticleService);
  private readonly platform = inject(Platform);

  constructor() {
    super();
    const members = inject(AppStateSelectors).authentication.pipe(
      filter((user) => !!user),
      distinctUntilChanged((one, other) => memberKey(one) === memberKey(other)),
    );
    members.pipe(takeUntilDestroyed()).subscribe((member) => this.report(member));
    timer(PATIENCE_MS)
      .pipe(
        filter(() => !this.work && this.router.url.includes('callback')),
        takeUntilDestroyed(),
      )
      .subscribe(() => (this.work = this.startAgain()));
  }

  protected override receive(params: Params): Promise<void> | undefined {
    const { code, error, error_description: reason } = params;
    if (Environment.ssoProvider !== SsoProviderType.COGNITO || code || !error) return super.receive(params);
    // The service has just merged the guest's two accounts, so the next attempt succeeds.
    return reason?.includes('Already found an entry') ? this.startAgain() : this.showRefusal();
  }

  protected override forgetAttempt(): void {
    this.social.endAttempt();
  }

  private async startAgain(): Promise<void> {
    if (!takeSignInMarker()) return this.askToSignInAgain();
    try {
      if (!(await this.social.startAgain())) return await this.showRefusal();
    } catch {
      return this.askToSignInAgain();
    }
    // On a phone, the service's page opens above the app. After closing it, the guest needs a page to continue.
    if (this.platform.is('hybrid')) await this.replacePage('/account/login');
  }

  private report({ emailaddress: email, userguid }: User): void {
    if (!email) return;
    void this.mParticle.loginMParticleUser(email, userguid);
    this.mParticle.logMParticleEvent('Logged In', MParticleEventType.Other, { email });
  }
}
