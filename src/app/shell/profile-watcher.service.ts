import { DestroyRef, Injectable, Injector, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { catchError, filter, from, map, skip, switchMap, take } from 'rxjs';
import { StoreLoaderService } from '../../core/facade/store-loader.service';
import { OnDemand } from '../../core/shell/on-demand.service';
import { RemoteConfigService } from '../../core/shell/remote-config.service';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions.service';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors.service';
import { asMember, memberRecord } from '../../core/state/member';
import { Environment } from '../settings/environment';
import { CompleteProfileModes } from '../shared/complete-profile/complete-profile-modes';
import { profilePrompts } from './profile-prompts';

/** Asks new members for their confirmation code, and others for missing parts of their profile. */
@Injectable({ providedIn: 'root' })
export class ProfileWatcher {
  private readonly selectors = inject(AppStateSelectors);
  private readonly flags = inject(LocalAppStateSelectors).now;
  private readonly localActions = inject(LocalAppStateActions);
  private readonly remoteConfig = inject(RemoteConfigService);
  private readonly onDemand = inject(OnDemand);
  private readonly loader = inject(StoreLoaderService);
  private readonly injector = inject(Injector);
  private readonly destroyRef = inject(DestroyRef);

  start(): void {
    if (!Environment.requireCompleteProfile) return;
    // Wait until the stored profile is reloaded, because the member may have completed it on another device. If that
    // fails, wait for the next change.
    const current = from(this.loader.waitForProfile()).pipe(
      catchError(() => this.selectors.authentication.pipe(skip(1))),
      take(1),
    );
    const prompts = current.pipe(switchMap(() => profilePrompts(this.selectors, this.remoteConfig.termsDates)));
    prompts.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((mode) => this.openCompleteProfile(mode));
    const complete = memberRecord(this.selectors).pipe(
      map(asMember),
      filter((member) => !!member?.zipCode && !!member.phone && !!this.flags().signingUpWithSSO),
    );
    complete.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => this.localActions.setSigningUpWithSSO(false));
  }

  private async openCompleteProfile(mode: CompleteProfileModes): Promise<void> {
    try {
      const file = await this.onDemand.fetch(() => import('../shared/complete-profile/profile-prompt.service'));
      this.injector.get(file.ProfilePrompt).open(mode);
    } catch {
      // The next change of the profile asks again.
    }
  }
}
