import { Injectable } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';

interface FirebasePerformancePlugin {
  startTrace(options: { traceName: string }): Promise<void>;
  stopTrace(options: { traceName: string }): Promise<void>;
}

const plugin = registerPlugin<FirebasePerformancePlugin>('FirebasePerformance');

/** Times what the phone app does, under a name. It never stops or delays what it times. */
@Injectable({ providedIn: 'root' })
export class PerformanceTraces {
  start(traceName: string): void {
    if (Capacitor.isNativePlatform()) plugin.startTrace({ traceName }).catch(() => undefined);
  }

  stop(traceName: string): void {
    if (Capacitor.isNativePlatform()) plugin.stopTrace({ traceName }).catch(() => undefined);
  }

  /** From now until the work ends, well or badly. Gives the work back. */
  time<Work extends Promise<unknown>>(traceName: string, work: Work): Work {
    this.start(traceName);
    const stop = () => this.stop(traceName);
    work.then(stop, stop);
    return work;
  }
}
