import { Injectable, inject } from '@angular/core';
import { CachingInterceptor } from '../../core/api/caching.interceptor';
import { AppResponseCacheService } from './app-response-cache.service';

@Injectable({ providedIn: 'root' })
export class AppCacheInterceptor extends CachingInterceptor {
  protected override readonly cache = inject(AppResponseCacheService);
}
