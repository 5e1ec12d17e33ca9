import { Injectable, inject } from '@angular/core';
import { AdvertisingId } from '../native/advertising-id.adapter';
import { Logger } from '../util/logger.service';

/** Looks up whether the phone's owner lets advertisers follow her. It changes nothing. */
@Injectable({ providedIn: 'root' })
export class TrackingPermissionService {
  private readonly advertising = inject(AdvertisingId);
  private readonly logger = new Logger('TrackingPermissionService');

  async requestTrackingPermission(): Promise<void> {
    try {
      const { id, isAdTrackingLimited } = await this.advertising.info();
      if (isAdTrackingLimited) this.logger.error('Ads tracking not allowed by user.');
      this.logger.log(id);
    } catch (failure) {
      this.logger.error('error - ', failure);
    }
  }
}
