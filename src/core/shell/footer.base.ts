import { Directive, inject } from '@angular/core';
import { CoreEnvironment } from '../settings/core-environment';
import { nowAt } from '../util/date';
import { GlobalService } from './global.service';
import { NativeShellService } from './native-shell.service';

@Directive()
export abstract class FooterBase {
  protected readonly environment = CoreEnvironment;
  protected readonly shell = inject(NativeShellService);
  private readonly clock = inject(GlobalService);

  get copyrightYear(): string {
    return this.clock.getNow().format('YYYY');
  }

  /** Uses the device's time, even if the app is tested at another time. */
  getMoment() {
    return nowAt();
  }

  externalSite(address: string): void {
    this.shell.launchBrowser(address);
  }
}
