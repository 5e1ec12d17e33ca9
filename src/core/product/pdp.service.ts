import { Injectable } from '@angular/core';
import { metadataValue } from '../models/menu-metadata';
import { MetadataEntry } from '../models/metadata.model';

/** Reads the metadata of products, groups and options. */
@Injectable({ providedIn: 'root' })
export class PdpService {
  findMetadataValue(key: string, metadata?: MetadataEntry[] | null): string | null {
    return metadataValue({ metadata }, key) || null;
  }
}
