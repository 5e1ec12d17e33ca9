import { Injectable, inject } from '@angular/core';
import { DeviceDataCollector } from '../providers/device-data-collector';
import { CoreEnvironment } from '../settings/core-environment';
import { Logger } from '../util/logger.service';
import { randomId } from '../util/trace-ids';

/** Protects the sign-up against fraud. Collects device data under an id that is sent with the sign-up. */
@Injectable({ providedIn: 'root' })
export class KountService {
  private readonly collect = inject(DeviceDataCollector);
  private readonly logger = new Logger('KountService');
  private sessionID = newId();

  getSessionID(): string {
    return this.sessionID;
  }

  refreshSessionId(): void {
    this.sessionID = newId();
  }

  /** Starts the collection without waiting for it. A failure must not prevent the sign-up. */
  async onDoCollectionClick(): Promise<void> {
    const { kountClientId: clientID = '', production } = CoreEnvironment;
    try {
      this.collect({ clientID, environment: production ? 'PROD' : 'TEST', isSinglePageApp: true }, this.sessionID);
    } catch (failure) {
      this.logger.warn('No data about the device could be gathered', failure);
    }
  }
}

const newId = () => randomId().replaceAll('-', '');
