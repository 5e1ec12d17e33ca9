import { Component, OnInit, inject } from '@angular/core';
import { DeviceInfo } from '../../core/native/device-info.adapter';
import { Settings } from '../../core/settings/settings';
import { ModalController } from '../../core/shell/modal-controller.adapter';
import { ApiTier, tierAddress } from '../settings/api-tiers';
import { Environment } from '../settings/environment';

/** Hidden in every build: tells the installed version and points the brand's requests at another tier for this run. */
@Component({
  selector: 'debug-view',
  template: `
    <section class="panel">
      <button type="button" class="btn btn--secondary" aria-label="Close" (click)="dismiss()">×</button>
      <h1>{{ title }}</h1>
      <h2 [hidden]="!subtitle">{{ subtitle }}</h2>
      @for (tier of tiers; track tier.word) {
        <button
          type="button"
          class="btn btn--primary--sm"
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
  private readonly modals = inject(ModalController);
  private readonly device = inject(DeviceInfo);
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

  /** Lasts for this run, and only where the brand reads its settings; the core keeps those of the start. */
  changeEnv(key: keyof Settings, value: string) {
    const chosen = key === 'apiBaseUrl' ? tierAddress(value as ApiTier) : value;
    Object.assign(Environment, { [key]: chosen });
    sessionStorage.setItem('environment', JSON.stringify({ [key]: chosen }));
  }

  dismiss() {
    return this.modals.dismiss();
  }
}
