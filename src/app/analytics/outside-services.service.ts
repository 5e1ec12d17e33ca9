import { Injectable, Injector, Type, inject } from '@angular/core';
import { Logger } from '../../core/util/logger.service';

export const customerData = () => import('./mparticle.service').then((file) => file.MParticleService);
export const brandAnalytics = () => import('./custom-analytics.service').then((file) => file.CustomAnalyticsService);

/**
 * Calls outside services for the first pages. Loads their code at the first call, so that these pages open without it.
 * Only logs failures.
 */
@Injectable({ providedIn: 'root' })
export class OutsideServices {
  private readonly injector = inject(Injector);
  private readonly logger = new Logger('OutsideServices');

  /** Loads the service and passes it to `say`. Resolves after that, even after a failure. Most callers don't wait. */
  async call<T>(load: () => Promise<Type<T>>, say: (service: T) => unknown): Promise<void> {
    try {
      await say(this.injector.get(await load()));
    } catch (failure) {
      this.logger.error('An outside service could not be told', failure);
    }
  }
}
