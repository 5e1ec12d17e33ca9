/** An address of another site, or of a telephone; those of the app's own pages begin with a slash. */
const LEAVES_APP = /^([a-z][a-z\d+.-]*:|\/\/)/i;

/**
 * A kiosk has no way back from another site, no telephone and no mail: whoever follows such a link blocks it for everybody. There
 * the link is mere text, in what editors have written too. Ends with the answer.
 */
export function keepGuestsInApp(page = document.body): () => void {
  const removeOutsideLinks = () => {
    for (const link of page.querySelectorAll('a[href]')) {
      if (LEAVES_APP.test(link.getAttribute('href')!)) link.removeAttribute('href');
    }
  };
  removeOutsideLinks();
  const changes = new MutationObserver(removeOutsideLinks);
  changes.observe(page, { subtree: true, childList: true, attributeFilter: ['href'] });
  return () => changes.disconnect();
}
