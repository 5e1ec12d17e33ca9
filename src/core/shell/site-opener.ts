import { DOCUMENT, SecurityContext, inject } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { Router } from '@angular/router';
import { CoreEnvironment } from '../settings/core-environment';

/**
 * Leaves the app for another site, such as a restaurant's own ordering. Sanitizes the URL, because it may come from
 * outside.
 */
export function siteOpener(): (address: string) => void {
  const document = inject(DOCUMENT);
  const sanitizer = inject(DomSanitizer);
  return (address) => document.location.assign(sanitizer.sanitize(SecurityContext.URL, address) ?? '/');
}

/** Opens a restaurant's own ordering site. A kiosk opens its first page instead, because guests couldn't return. */
export function orderingSiteOpener(): (address: string) => void {
  const open = siteOpener();
  const router = inject(Router);
  return (address) => (CoreEnvironment.isKiosk ? void router.navigateByUrl('/') : open(address));
}
