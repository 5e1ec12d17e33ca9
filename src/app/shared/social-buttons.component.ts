/*
 * Shows a button for each sign-in network and passes a click on to SocialSignIn. One `Saving` runs
 * the attempt, and the template reads its progress and failure text from there. The `signingUp`
 * input decides the wording, the analytics event and the option given to the service.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Ga4EventDirective } from '../../core/analytics/ga4-event.directive';
import { FederationProvider } from '../../core/models/federation-provider';
import { BusyDirective } from '../../core/shell/busy.directive';
import { Saving } from '../../core/shell/saving';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { Environment } from '../settings/environment';
import { SocialSignIn } from './social-sign-in.service';

/**
 * The buttons appear in this order. Each `name` is also the key for tracking, the end of a CSS
 * class and the end of a translation key: "google" gives `social--google` and
 * `Account.login_with_google`.
 */
const NETWORKS = [
  { kind: FederationProvider.Facebook, name: 'facebook', icon: 'facebook-24' },
  { kind: FederationProvider.Google, name: 'google', icon: 'google' },
  { kind: FederationProvider.SignInWithApple, name: 'apple', icon: 'apple' },
];

/**
 * Buttons to sign in with another service: `<app-social-buttons />`, or with `[signingUp]="true"` for new members. A
 * kiosk has none, because it couldn't leave the service's page, and the guest would stay signed in there.
 */
@Component({
  selector: 'app-social-buttons',
  template: `
    @if (networks.length) {
      <div class="networks" [busy]="starting.isRunning()">
        @for (network of networks; track network.name) {
          <button
            type="button"
            class="btn btn--block social social--{{ network.name }}"
            [ga4Event]="event()"
            (click)="start(network.kind)"
          >
            <svg [type]="network.icon"></svg>{{ 'Account.' + verb() + '_with_' + network.name | translate }}
          </button>
        }
      </div>
    }
    @if (starting.failure(); as failure) {
      <p class="note note--error" role="alert">{{ failure }}</p>
    }
  `,
  styleUrl: './social-buttons.component.css',
  imports: [BusyDirective, Ga4EventDirective, SvgIconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SocialButtonsComponent {
  readonly signingUp = input(false);

  /**
   * With an empty list, the template leaves out the whole group, not just the buttons.
   */
  protected readonly networks = Environment.isKiosk ? [] : NETWORKS;
  protected readonly verb = computed(() => (this.signingUp() ? 'signup' : 'login'));
  /**
   * Only a sign-up has an event to report; for a sign-in the directive receives null.
   */
  protected readonly event = computed(() => (this.signingUp() ? { event_name: 'sign_up_start' } : null));
  /**
   * Shared by all buttons, so starting with one network marks the whole group as busy.
   */
  protected readonly starting = new Saving();
  private readonly social = inject(SocialSignIn);

  start(kind: FederationProvider): Promise<boolean> {
    // Reads `signingUp` at the click, so a later change of the input still counts.
    return this.starting.run(() => this.social.start(kind, { signingUp: this.signingUp() }));
  }
}
