import { Injectable, inject } from '@angular/core';
import { catchError, defer, Observable, throwError } from 'rxjs';
import { Logger } from '../util/logger.service';
import { contentUrl } from './gorvel-cms.service';
import { PlatformClient } from './platform-client.service';

/** A named switch or text that the brand's editors maintain. */
interface CmsOption {
  name: string;
  value: string;
  description?: string;
}

@Injectable({ providedIn: 'root' })
export class GorvelAdmin {
  private readonly platform = inject(PlatformClient);
  private readonly logger = new Logger('GorvelAdmin');

  getOptions(): Observable<CmsOption[]> {
    return defer(() => this.readOptions()).pipe(catchError((error) => this.handleError(error)));
  }

  handleError(error: unknown): Observable<never> {
    this.logger.error('The options could not be read', error);
    return throwError(() => 'An error occurred. Please try again later.');
  }

  private async readOptions(): Promise<CmsOption[]> {
    const cache = { seconds: 600 };
    return (await this.platform.send<{ content: CmsOption[] }>('get', `${contentUrl('Option')}/list`, { cache }))
      .content;
  }
}
