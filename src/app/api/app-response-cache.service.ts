import { Injectable, inject } from '@angular/core';
import { Cache } from '../../core/api/cache.service';
import { AppResponseTransformer } from './app-response-transformer.service';
import { CustomTransformer } from './custom-transformer.service';

/** The core's response cache with the brand's transformers. */
@Injectable({ providedIn: 'root' })
export class AppResponseCacheService extends Cache {
  protected override readonly transformer = inject(CustomTransformer);
  protected override readonly responseTransformer = inject(AppResponseTransformer);
}
