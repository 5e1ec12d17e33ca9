import { Builder, Capabilities, WebDriver } from 'selenium-webdriver';
import { marionette } from './marionette';
import { FIREFOX_PORT, WEBKIT_PORT } from './playwright.config';

const PATIENCE_MS = 30_000;

export const BROWSERS = {
  Firefox: () => WebDriver.createSession(marionette(FIREFOX_PORT), new Capabilities()),
  /** The engine of Safari. */
  WebKit: () => new Builder().usingServer(`http://localhost:${WEBKIT_PORT}`).forBrowser('MiniBrowser').build(),
};

interface Found {
  click(): Promise<void>;
  clear(): Promise<void>;
  sendKeys(text: string): Promise<void>;
}

/** The actions of a guest. They name elements by XPath. */
export function screenOf(driver: typeof WebDriver) {
  /** Repeats a step until it succeeds, because the element may be covered or replaced at first. */
  const onShown = (element: string, step: (found: Found) => Promise<unknown>, restMs = 300) => {
    let failure: unknown = 'It is not on the screen.';
    const attempt = async () => {
      const found: Found | undefined = await driver.executeScript(findAtRest, element, restMs);
      return found && step(found).then(() => true);
    };
    return driver.wait(
      () => attempt().catch((reason) => void (failure = reason)),
      PATIENCE_MS,
      () => `${element}: ${failure}`,
    );
  };
  return {
    see: (element: string) => onShown(element, async () => undefined),
    /** A button that spends money must be visible for two seconds before a tap near the last one: `readFor`, in ms. */
    tap: (element: string, { readFor }: { readFor?: number } = {}) =>
      onShown(element, (found) => found.click(), readFor),
    /** As `tap`, but with a screen reader. Only Firefox supports this. */
    activate: (element: string, { readFor }: { readFor?: number } = {}) =>
      onShown(element, (found) => driver.executeScript(clickAsScreenReader, found), readFor),
    /** Clears the field first, because a reload may have interrupted an earlier attempt. */
    type: (field: string, text: string) => onShown(field, (found) => found.clear().then(() => found.sendKeys(text))),
  };
}

/**
 * Runs in the page, and returns the first visible element, unless it is moving. Selenium 4.54 takes an element for
 * hidden if it has to be scrolled into view.
 */
async function findAtRest(path: string, restMs: number): Promise<Element | undefined> {
  const found = document.evaluate(path, document, null, XPathResult.ORDERED_NODE_SNAPSHOT_TYPE);
  const elements = Array.from({ length: found.snapshotLength }, (_, index) => found.snapshotItem(index) as Element);
  const shown = elements.find(
    (element) => element.getClientRects().length && getComputedStyle(element).visibility === 'visible',
  );
  shown?.scrollIntoView({ block: 'nearest' });
  const place = () => JSON.stringify(shown?.getBoundingClientRect());
  const before = place();
  await new Promise((done) => setTimeout(done, restMs));
  return place() === before ? shown : undefined;
}

/** The part of Firefox's own interface that the tests use. */
declare const Components: {
  classes: Record<
    string,
    { getService(type: unknown): { getAccessibleFor(element: Element): { doAction(index: number): void } } }
  >;
  interfaces: Record<string, unknown>;
};

/**
 * Runs in Firefox, and clicks as a screen reader does: without `pointerdown`. Throws until Firefox has created its accessible
 * objects, which it does after the first call.
 */
function clickAsScreenReader(element: Element): void {
  const { classes, interfaces } = Components;
  const service = classes['@mozilla.org/accessibilityService;1'].getService(interfaces['nsIAccessibilityService']);
  service.getAccessibleFor(element.closest('a, button, label')!).doAction(0);
}
