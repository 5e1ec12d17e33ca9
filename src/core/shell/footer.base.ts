import { Directive, inject } from '@angular/core';
import { CoreEnvironment } from '../settings/core-environment';
import { dayjs } from '../util/date';
import { GlobalService } from './global.service';
import { NativeShellService } from './native-shell.service';

/** What every footer needs; the brand draws it. */
@Directive()
export abstract class FooterBase {
  protected readonly environment = CoreEnvironment;
  protected readonly shell = inject(NativeShellService);
  private readonly clock = inject(GlobalService);

  get copyrightYear(): string {
    return this.clock.getNow().format('YYYY');
  }

  /** By the device's clock, also when the app is being tried at another hour. */
  getMoment() {
    return dayjs();
  }

  externalSite(address: string): void {
    this.shell.launchBrowser(address);
  }
}
