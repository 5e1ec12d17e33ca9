/*
 * Sends a HEAD request for the current path after each finished navigation, from the moment the
 * service is first injected until it is destroyed. The constructor subscribes to the router, and
 * `notify` sends through `ApiHelper`, which doesn't share HEAD requests by default.
 */
import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { EMPTY, catchError, filter, mergeMap } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';
import { Logger } from '../util/logger.service';
import { apiRoot } from './api-address';
import { ApiHelper } from './api-helper.service';

/** Reports page visits to the bot protection, which can't see navigation inside a single-page app. */
@Injectable({ providedIn: 'root' })
export class CfNotify {
  private readonly router = inject(Router);
  private readonly api = inject(ApiHelper);
  private readonly logger = new Logger('CfNotify');

  constructor() {
    if (!CoreEnvironment.notifyCloudflareOnRouteChange || location.hostname.includes('localhost')) return;
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd),
        mergeMap(() => this.notify()),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  private notify() {
    const url = apiRoot() + (location.pathname || this.router.url);
    // Failures must end here, inside mergeMap. An error that reached the router stream would end
    // the subscription, and later pages would no longer be reported.
    return this.api.gorvelRequest({ method: 'head', url }).pipe(
      catchError((error: unknown) => {
        this.logger.error('The bot protection could not be told of a page', error);
        return EMPTY;
      }),
    );
  }
}
