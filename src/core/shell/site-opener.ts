import { DOCUMENT, SecurityContext, inject } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';

/**
 * Leaves the app for another site, such as a restaurant's own ordering. Sanitizes the URL, because it comes from
 * outside.
 */
export function siteOpener(): (address: string) => void {
  const document = inject(DOCUMENT);
  const sanitizer = inject(DomSanitizer);
  return (address) => document.location.assign(sanitizer.sanitize(SecurityContext.URL, address) ?? '/');
}
