import { Injectable, NgZone, inject } from '@angular/core';
import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import { Observable } from 'rxjs';

/** The phone app going to the background and coming back. A browser never tells either. */
@Injectable({ providedIn: 'root' })
export class AppLifecycle {
  private readonly zone = inject(NgZone);

  readonly isNative = Capacitor.isNativePlatform();
  readonly pause = this.events('pause');
  readonly resume = this.events('resume');

  private events(name: 'pause' | 'resume'): Observable<void> {
    return new Observable((subscriber) => {
      if (!this.isNative) return undefined;
      const tell = () => this.zone.run(() => subscriber.next());
      const listener = name === 'pause' ? App.addListener('pause', tell) : App.addListener('resume', tell);
      return () => void listener.then((handle) => handle.remove());
    });
  }
}
