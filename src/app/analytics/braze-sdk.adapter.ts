import { Injectable } from '@angular/core';
import type { brazeSdk } from './braze-sdk';

export type BrazeSdk = typeof brazeSdk;

/** Fetches the messaging service's own code, which weighs more than a page of ours. */
@Injectable({ providedIn: 'root' })
export class BrazeSdkAdapter {
  async load(): Promise<BrazeSdk> {
    return (await import('./braze-sdk')).brazeSdk;
  }
}
