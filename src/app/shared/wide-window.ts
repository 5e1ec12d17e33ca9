import { Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { fromEvent, map, startWith } from 'rxjs';

/** Whether the window has room for the wide layout. */
export function wideWindow(): Signal<boolean> {
  const widths = fromEvent(window, 'resize').pipe(
    startWith(null),
    map(() => window.innerWidth >= 1024),
  );
  return toSignal(widths, { requireSync: true });
}
