import { FocusMonitor } from '@angular/cdk/a11y';
import { DOCUMENT, Injectable, OnDestroy, inject } from '@angular/core';

/** Marks each focused element with how focus came to it (keyboard, mouse, touch), so that styles can tell. */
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
