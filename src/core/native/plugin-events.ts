import { NgZone } from '@angular/core';
import type { PluginListenerHandle } from '@capacitor/core';
import { Observable } from 'rxjs';

/** Emits a plug-in's events in Angular's zone while there are subscribers. */
export function pluginEvents<T>(
  zone: NgZone,
  listen: (emit: (value: T) => void) => Promise<PluginListenerHandle>,
): Observable<T> {
  return new Observable((subscriber) => {
    const listener = listen((value) => zone.run(() => subscriber.next(value)));
    return () => void listener.then((handle) => handle.remove());
  });
}
