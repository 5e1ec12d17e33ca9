import { Component, OnInit, inject } from '@angular/core';
import { take } from 'rxjs';
import { DeviceInfo } from '../../core/native/device-info.adapter';
import { Settings } from '../../core/settings/settings';
import { FreshStartService } from '../../core/shell/fresh-start';
import { modalCloser } from '../../core/shell/modal-closer';
import { storeText } from '../../core/util/browser-storage';
import { ApiTier, tierAddress } from '../settings/api-tiers';
import { Environment } from '../settings/environment';

/** The settings before this view changes them. */
const INITIAL_SETTINGS = { ...Environment };

/**
 * Part of every build, but hidden. Shows the installed version, and selects another tier of the platform for the brand's
 * own requests. The core's requests stay at their host, so that no real order goes to a test platform.
 */
@Component({
  selector: 'debug-view',
  template: `
    <section class="panel">
      <button type="button" class="btn btn--secondary" aria-label="Close" (click)="close()">×</button>
      <h1>{{ title }}</h1>
      <h2 [hidden]="!subtitle">{{ subtitle }}</h2>
      @for (tier of tiers; track tier.word) {
        <button
          type="button"
          class="btn btn--sm btn--primary--sm"
          [class.selected]="matchEnv('apiBaseUrl', tier.word)"
          [attr.aria-pressed]="matchEnv('apiBaseUrl', tier.word)"
          [disabled]="!addressOf(tier.word)"
          (click)="changeEnv('apiBaseUrl', tier.word)"
        >
          {{ tier.label }}
        </button>
      }
    </section>
  `,
  styles: `
    .btn--secondary {
      align-self: flex-end;
    }
    .selected {
      --ground: var(--bark);
    }
  `,
})
export class DebugViewComponent implements OnInit {
  protected readonly close = modalCloser();
  private readonly device = inject(DeviceInfo);
  private readonly freshStart = inject(FreshStartService);
  protected readonly addressOf = tierAddress;
  protected readonly tiers: { word: ApiTier; label: string }[] = [
    { word: 'dev', label: 'Dev API' },
    { word: 'staging', label: 'Staging API' },
    { word: 'prod', label: 'Prod API' },
  ];

  title = 'DEBUG';
  subtitle = '';

  async ngOnInit() {
    const app = Environment.isMobileApp ? await this.device.installedApp() : undefined;
    if (!app) return;
    this.title = app.version;
    this.subtitle = `build ${app.build}`;
  }

  matchEnv(key: keyof Settings, word: string): boolean {
    return String(Environment[key] ?? '').includes(word);
  }

  /** Changes a setting until the app closes or reloads, or until a kiosk is reset for the next guest. */
  changeEnv(key: keyof Settings, value: string) {
    const chosen = { [key]: key === 'apiBaseUrl' ? tierAddress(value as ApiTier) : value };
    Object.assign(Environment, chosen);
    storeText(sessionStorage, 'environment', JSON.stringify(chosen));
    this.freshStart.begun.pipe(take(1)).subscribe(() => {
      Object.assign(Environment, { [key]: INITIAL_SETTINGS[key] });
      sessionStorage.removeItem('environment');
    });
  }
}
