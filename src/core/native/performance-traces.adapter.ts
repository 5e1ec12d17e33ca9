/*
 * Starts and stops named traces through a native plug-in, and does nothing in a browser. The name
 * alone links a stop to its start, so both calls need the same text.
 */
import { Injectable } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';

interface FirebasePerformancePlugin {
  startTrace(options: { traceName: string }): Promise<void>;
  stopTrace(options: { traceName: string }): Promise<void>;
}

const plugin = registerPlugin<FirebasePerformancePlugin>('FirebasePerformance');

/** Measures named operations of the phone app. Never stops or delays them. */
@Injectable({ providedIn: 'root' })
export class PerformanceTraces {
  start(traceName: string): void {
    if (Capacitor.isNativePlatform()) plugin.startTrace({ traceName }).catch(() => undefined);
  }

  stop(traceName: string): void {
    if (Capacitor.isNativePlatform()) plugin.stopTrace({ traceName }).catch(() => undefined);
  }

  /** Measures until `work` settles. Returns `work`. */
  time<Work extends Promise<unknown>>(traceName: string, work: Work): Work {
    this.start(traceName);
    const stop = () => this.stop(traceName);
    // `stop` handles both outcomes, so a failed operation also ends its trace. The promise made
    // here never rejects; the caller sees the failure through `work`.
    work.then(stop, stop);
    return work;
  }
}
