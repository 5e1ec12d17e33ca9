import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { CoreEnvironment } from '../settings/core-environment';
import { setSignInMarker } from '../util/sign-in-marker';
import { callbackBrowser } from './callback-browser';
import { sendElsewhere } from './send-elsewhere';
import { siteOpener } from './site-opener';

interface HostedPage {
  /** Whether the members of this brand sign in there. */
  isUsed?: boolean;
  page: string;
  callback?: string | null;
  exits?: Record<string, string>;
}

/**
 * For guards: `private readonly admit = hostedSignIn()`. Where members sign in on the page of another service, it sends the
 * visitor there in place of the guarded page. An app for guests alone has neither.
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
