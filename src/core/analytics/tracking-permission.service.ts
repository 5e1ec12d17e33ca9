import { Injectable, inject } from '@angular/core';
import { AdvertisingId } from '../native/advertising-id.adapter';
import { Logger } from '../util/logger.service';

/** For other brands: logs an error if the phone's owner has limited ad tracking. */
@Injectable({ providedIn: 'root' })
export class TrackingPermissionService {
  private readonly advertising = inject(AdvertisingId);
  private readonly logger = new Logger('TrackingPermissionService');

  async requestTrackingPermission(): Promise<void> {
    try {
      const { isAdTrackingLimited } = await this.advertising.info();
      if (isAdTrackingLimited) this.logger.error('Ads tracking not allowed by user.');
    } catch (failure) {
      this.logger.error('error - ', failure);
    }
  }
}
