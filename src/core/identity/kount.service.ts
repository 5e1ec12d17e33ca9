import { Injectable, inject } from '@angular/core';
import { v4 as uuid } from 'uuid';
import { DeviceDataCollector } from '../providers/device-data-collector';
import { CoreEnvironment } from '../settings/core-environment';
import { Logger } from '../util/logger.service';

/** Protects new accounts against fraud: data about the device is gathered under an id, which goes along with the sign-up. */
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

  /** Starts to gather and does not wait for the end. A collector that fails must not keep anybody from joining. */
  async onDoCollectionClick(): Promise<void> {
    const { kountClientId: clientID = '', production } = CoreEnvironment;
    try {
      this.collect({ clientID, environment: production ? 'PROD' : 'TEST', isSinglePageApp: true }, this.sessionID);
    } catch (failure) {
      this.logger.warn('No data about the device could be gathered', failure);
    }
  }
}

const newId = () => uuid().replaceAll('-', '');
