import { DestroyRef, Injectable, NgZone, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, pairwise, switchMap, timer } from 'rxjs';
import { FederationProvider } from '../../core/models/federation-provider';
import { User } from '../../core/models/user.model';
import { GorvelLoyaltyProvider } from '../../core/providers/loyalty-provider';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { EventStateActions } from '../../core/state/event-state-actions.service';
import { AccountLoginEvent } from '../../core/state/event.models';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors.service';

/** Until this time after the start, a sign-in doesn't load points, so that the first page loads first. */
const LOYALTY_DELAY_MS = 3000;

/** Reacts to each sign-in, even in another tab. */
@Injectable({ providedIn: 'root' })
export class MemberWatcher {
  private readonly selectors = inject(AppStateSelectors);
  private readonly localState = inject(LocalAppStateSelectors).now;
  private readonly events = inject(EventStateActions);
  private readonly loyalty = inject(GorvelLoyaltyProvider);
  private readonly destroyRef = inject(DestroyRef);
  private readonly zone = inject(NgZone);

  start(): void {
    // Ignore a member from the last visit, and a reloaded profile.
    const arrivals = this.selectors.authentication.pipe(
      pairwise(),
      filter(([before, now]) => !before && !!now),
      takeUntilDestroyed(this.destroyRef),
    );
    arrivals.subscribe(() => this.reportLogin());
    const later = timer(LOYALTY_DELAY_MS).pipe(
      switchMap(() => this.selectors.authentication),
      pairwise(),
      takeUntilDestroyed(this.destroyRef),
    );
    // Inside Angular's zone, the app would count as busy until the timer ends.
    this.zone.runOutsideAngular(() =>
      later.subscribe(([before, now]) => {
        if (!before && now) this.zone.run(() => this.loadPoints(now));
      }),
    );
  }

  private reportLogin(): void {
    const provider = this.localState().federatedProvider;
    if (!provider) return;
    const type = provider === FederationProvider.SignInWithApple ? 'Apple' : provider;
    this.events.accountLogin(new AccountLoginEvent({ type, success: true }));
  }

  private loadPoints({ idpProfile }: User): void {
    this.loyalty.getLoyaltyProfile(idpProfile as object | undefined).catch(() => undefined);
  }
}
