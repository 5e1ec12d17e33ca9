import { leavesApp } from '../../core/shell/cms-data.directive';

/**
 * Changes links that leave the app to plain text, also in the editors' content. A kiosk has no telephone or e-mail, and
 * no way back from another site, so such a link would block it for all guests. Returns the function that stops this.
 */
export function keepGuestsInApp(page = document.body): () => void {
  const removeOutsideLinks = () => {
    for (const link of page.querySelectorAll('a[href]')) {
      if (leavesApp(link.getAttribute('href')!)) link.removeAttribute('href');
    }
  };
  removeOutsideLinks();
  const changes = new MutationObserver(removeOutsideLinks);
  changes.observe(page, { subtree: true, childList: true, attributeFilter: ['href'] });
  return () => changes.disconnect();
}
