import { FocusMonitor } from '@angular/cdk/a11y';
import { DOCUMENT, Injectable, OnDestroy, inject } from '@angular/core';

/** Adds a class to `body` that says how the focused element got the focus: by keyboard, mouse or touch. */
@Injectable({ providedIn: 'root' })
export class FocusService implements OnDestroy {
  private readonly monitor = inject(FocusMonitor);
  private readonly body = inject(DOCUMENT).body;
  private readonly watch = this.monitor.monitor(this.body, true).subscribe();

  ngOnDestroy() {
    this.watch.unsubscribe();
    this.monitor.stopMonitoring(this.body);
  }
}
