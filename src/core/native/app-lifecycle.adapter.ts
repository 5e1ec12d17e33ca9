import { Injectable, NgZone, inject } from '@angular/core';
import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import { NEVER } from 'rxjs';
import { pluginEvents } from './plugin-events';

/** The phone app going to the background and coming back. A browser never tells either. */
@Injectable({ providedIn: 'root' })
export class AppLifecycle {
  private readonly zone = inject(NgZone);

  readonly isNative = Capacitor.isNativePlatform();
  readonly pause = this.isNative ? pluginEvents<void>(this.zone, (tell) => App.addListener('pause', tell)) : NEVER;
  readonly resume = this.isNative ? pluginEvents<void>(this.zone, (tell) => App.addListener('resume', tell)) : NEVER;
}
