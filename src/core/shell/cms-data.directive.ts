import { Directive, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { ModalController } from './modal-controller.adapter';

/**
 * Shows the editors' content, or a message, inside any element. Angular sanitizes it: links and plain markup stay,
 * scripts are removed. The router opens links within the app.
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
    // Close the dialog that may contain this content. Rejects if none is open.
    this.modals.dismiss().catch(() => undefined);
    void this.router.navigateByUrl(href);
  }
}

/** Whether the browser opens the URL, because it has a scheme (web, mail, telephone) or a host. */
export function leavesApp(href: string): boolean {
  return /^([a-z][a-z\d+.-]*:|\/\/)/i.test(href.trim());
}
