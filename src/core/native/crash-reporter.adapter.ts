/*
 * Passes an error's stack to the native crash reporter and requests sending at once. Failures
 * along the way are caught and logged, so a caller isn't disturbed by a second error.
 */
import { Injectable } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';
import { Logger } from '../util/logger.service';
import type { StackFrame } from './stack-frames';

interface CrashlyticsPlugin {
  recordException(options: { message: string; stacktrace: StackFrame[] }): Promise<void>;
  sendUnsentReports(): Promise<void>;
}

const plugin = registerPlugin<CrashlyticsPlugin>('FirebaseCrashlytics');

/** Reports errors that didn't end the app. Only phones have a crash reporter. */
@Injectable({ providedIn: 'root' })
export class CrashReporter {
  private readonly logger = new Logger('CrashReporter');

  async report(error: unknown): Promise<void> {
    if (!Capacitor.isNativePlatform()) return;
    try {
      const { stackFrames } = await import('./stack-frames');
      // Anything can be thrown: a string or `undefined` has no stack, and `undefined` is passed
      // on.
      const stacktrace = stackFrames((error as Error | undefined)?.stack);
      await plugin.recordException({ message: 'Non-fatal GV Exception', stacktrace });
      // Must follow the recording, or the new report wouldn't be included.
      await plugin.sendUnsentReports();
    } catch (failure) {
      this.logger.error('The crash report could not be sent', failure);
    }
  }
}
