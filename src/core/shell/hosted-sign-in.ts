import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { CoreEnvironment } from '../settings/core-environment';
import { setSignInMarker } from '../util/sign-in-marker';
import { callbackBrowser } from './callback-browser';
import { sendElsewhere } from './send-elsewhere';
import { siteOpener } from './site-opener';

interface HostedPage {
  /** Whether the brand's members sign in on this page. */
  isUsed?: boolean;
  page: string;
  callback?: string | null;
  exits?: Record<string, string>;
}

/**
 * For guards: `private readonly admit = hostedSignIn()`. If members sign in on another service's page, opens it instead
 * of the guarded page. An app only for guests opens its start page.
 */
export function hostedSignIn(): (service: HostedPage) => boolean {
  const router = inject(Router);
  const goTo = siteOpener();
  const openAbove = callbackBrowser();
  return ({ isUsed, page, callback, exits }) => {
    if (CoreEnvironment.guestOnly) return sendElsewhere(router, ['/']);
    if (!isUsed) return true;
    setSignInMarker(page);
    if (CoreEnvironment.isMobileApp) openAbove(page, callback, exits);
    else goTo(page);
    return false;
  };
}
