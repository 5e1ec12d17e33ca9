import { Injectable, Injector, Type, inject } from '@angular/core';
import { Logger } from '../../core/util/logger.service';

export const customerData = () => import('./mparticle.service').then((file) => file.MParticleService);
export const brandAnalytics = () => import('./custom-analytics.service').then((file) => file.CustomAnalyticsService);

/**
 * What screens of the first page tell the services of others. Their code comes with the first word, so that the page opens
 * without it. Nobody waits for an answer, and a failure is only logged.
 */
@Injectable({ providedIn: 'root' })
export class OutsideServices {
  private readonly injector = inject(Injector);
  private readonly logger = new Logger('OutsideServices');

  /** Done when the service has been told, or could not be. Only a caller whose next step must come after it waits for that. */
  async tell<T>(load: () => Promise<Type<T>>, say: (service: T) => unknown): Promise<void> {
    try {
      await say(this.injector.get(await load()));
    } catch (failure) {
      this.logger.error('An outside service could not be told', failure);
    }
  }
}
