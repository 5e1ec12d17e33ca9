import { Directive, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { ModalController } from './modal-controller.adapter';

/**
 * Shows content written by editors, or a message, inside any element. Binding `innerHTML` sends it through the framework's
 * sanitiser: links and plain markup stay, scripts go. Links within the app are followed by the router.
 */
@Directive({
  selector: '[cmsData]',
  host: { '[innerHTML]': 'cmsData()', '(click)': 'follow($event)' },
})
export class CmsDataDirective {
  readonly cmsData = input<string | null | undefined>('');
  private readonly router = inject(Router);
  private readonly modals = inject(ModalController);

  protected follow(event: Event): void {
    const content = event.currentTarget as Element;
    const link = (event.target as Element).closest('a');
    const href = link !== content && content.contains(link) ? link?.getAttribute('href') : null;
    if (!href || leavesApp(href)) return;
    event.preventDefault();
    // Content often stands in a dialog, which must not stay open over the next page. None open is no failure.
    this.modals.dismiss().catch(() => undefined);
    void this.router.navigateByUrl(href);
  }
}

/** Addresses with a scheme (web, mail, telephone) or a host of their own are left to the browser. */
function leavesApp(href: string): boolean {
  return /^([a-z][a-z\d+.-]*:|\/\/)/i.test(href.trim());
}
