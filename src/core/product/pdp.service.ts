import { Injectable } from '@angular/core';
import { MetadataEntry } from '../models/metadata.model';

/** Looks up what the restaurant says about a product, group or option. */
@Injectable({ providedIn: 'root' })
export class PdpService {
  findMetadataValue(key: string, metadata?: MetadataEntry[] | null): string | null {
    return (Array.isArray(metadata) && metadata.find((entry) => entry.key === key)?.value) || null;
  }
}
