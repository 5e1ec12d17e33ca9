/*
 * Sends the waiting list's requests through `PlatformClient`: three reads and one submission,
 * which differ in the last part of the address that `waitlistUrl` builds. Responses are returned
 * as `unknown`, so callers must check or cast them.
 */
import { Injectable, inject } from '@angular/core';
import { CoreEnvironment } from '../settings/core-environment';
import { path, PlatformClient } from './platform-client.service';

/** For other brands: the waiting list of a restaurant. */
@Injectable({ providedIn: 'root' })
export class WaitlistApiService {
  private readonly platform = inject(PlatformClient);

  checkWaitlistActive(restaurant: number | string): Promise<unknown> {
    return this.platform.send('get', waitlistUrl(restaurant, 'test'));
  }

  getWaitlistSettings(restaurant: number | string): Promise<unknown> {
    return this.platform.send('get', waitlistUrl(restaurant, 'settings'));
  }

  getWaitlistQuote(restaurant: number | string): Promise<unknown> {
    return this.platform.send('get', waitlistUrl(restaurant, 'quote'));
  }

  submitWaitlistRequest(restaurant: number | string, request: object): Promise<unknown> {
    return this.platform.send('post', waitlistUrl(restaurant, 'submit'), { body: request });
  }
}

function waitlistUrl(restaurant: number | string, what: string): string {
  // The settings are read on each call. For restaurant 101 and `quote`, the address ends in
  // `/waitlist/101/quote`, after the client's id.
  return CoreEnvironment.apiBaseUrl + path`/${CoreEnvironment.apiClientId}/waitlist/${restaurant}/${what}`;
}
