import { Injectable } from '@angular/core';
import type { brazeSdk } from './braze-sdk';

export type BrazeSdk = typeof brazeSdk;

/** Loads the messaging service's code when it is needed. */
@Injectable({ providedIn: 'root' })
export class BrazeSdkAdapter {
  async load(): Promise<BrazeSdk> {
    return (await import('./braze-sdk')).brazeSdk;
  }
}
