import { Injectable } from '@angular/core';
import { metadataValue } from '../models/menu-metadata';
import { MetadataEntry } from '../models/metadata.model';

/** Looks up what the restaurant says about a product, group or option. */
@Injectable({ providedIn: 'root' })
export class PdpService {
  findMetadataValue(key: string, metadata?: MetadataEntry[] | null): string | null {
    return metadataValue({ metadata }, key) || null;
  }
}
