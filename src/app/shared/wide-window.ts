import { Injectable, Signal, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { fromEvent, map, startWith } from 'rxjs';

/** Whether the window has room for the wide layout. */
export function wideWindow(): Signal<boolean> {
  return inject(WindowWidth).isWide;
}

/** Reads the width only when it changes, because phones compute the layout of the page for each reading. */
@Injectable({ providedIn: 'root' })
class WindowWidth {
  private readonly widths = fromEvent(window, 'resize').pipe(
    startWith(null),
    map(() => window.innerWidth >= 1024),
  );
  readonly isWide = toSignal(this.widths, { requireSync: true });
}
