import { NgZone, inject } from '@angular/core';
import { Observable, filter, interval, merge } from 'rxjs';
import { MINUTE } from '../util/within';
import { AppLifecycle } from './app-lifecycle.adapter';
import { NetworkWatch } from './network-watch.adapter';

/** Emits when to retry failed requests: each minute, and when the app is resumed or connected again. */
export function retryEvents(): Observable<unknown> {
  const zone = inject(NgZone);
  const isConnected = inject(NetworkWatch).connected.pipe(filter(Boolean));
  const events = merge(interval(MINUTE), inject(AppLifecycle).resume, isConnected);
  // The first page counts as loading while a timer runs in Angular's zone.
  return new Observable((subscriber) =>
    zone.runOutsideAngular(() => events.subscribe((event) => zone.run(() => subscriber.next(event)))),
  );
}
