import { NgZone } from '@angular/core';
import type { PluginListenerHandle } from '@capacitor/core';
import { Observable } from 'rxjs';

/** What a plug-in tells, inside the zone, for as long as somebody listens. */
export function pluginEvents<T>(
  zone: NgZone,
  listen: (tell: (value: T) => void) => Promise<PluginListenerHandle>,
): Observable<T> {
  return new Observable((subscriber) => {
    const listener = listen((value) => zone.run(() => subscriber.next(value)));
    return () => void listener.then((handle) => handle.remove());
  });
}
