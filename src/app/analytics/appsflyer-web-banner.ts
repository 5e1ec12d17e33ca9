const SCRIPT = 'https://websdk.appsflyer.com?st=banners&';
const PLACE = 'af-banner-container';
const SHOWN_MS = 15_000;
const SLIDE_MS = 300;

/** Moves the app down smoothly for the banner, and back when the banner closes. */
const LOOK = `
:root body:has(> .install-banner) {
  display: flex;
  flex-direction: column;
}
.install-banner {
  display: grid;
  flex: none;
  grid-template-rows: 0fr;
  font-size: var(--text-p3);
  transition: grid-template-rows ${SLIDE_MS}ms;
}
.install-banner:not(.leaving):has(#${PLACE} > *) {
  grid-template-rows: 1fr;
}
#${PLACE} {
  min-height: 0;
  overflow: hidden;
}
.install-banner + app-root {
  position: relative;
  flex: 1;
}
@media (prefers-reduced-motion: reduce) {
  .install-banner {
    transition: none;
  }
}`;

/** The script's function. Calls before the script has loaded are queued in `q`. */
interface Sdk {
  (...call: unknown[]): void;
  q?: unknown[][];
  id?: object;
  plugins?: object;
}

const page = window as { AF?: Sdk; AppsFlyerSdkObject?: string };

/** Advertises the phone app on the web site for a short time. */
export const AppsFlyerWebBanner = {
  show(key: string): void {
    document.head.append(Object.assign(document.createElement('style'), { textContent: LOOK }));
    const banner = Object.assign(document.createElement('div'), { className: 'install-banner' });
    banner.append(Object.assign(document.createElement('div'), { id: PLACE }));
    document.querySelector('app-root')?.before(banner);

    const call = load(key);
    call('banners', 'showBanner', { bannerContainerQuery: `#${PLACE}` });
    setTimeout(() => banner.classList.add('leaving'), SHOWN_MS - SLIDE_MS);
    setTimeout(() => call('banners', 'hideBanner'), SHOWN_MS);
  },
};

/** Loads the script. Returns a function that always calls the current `page.AF`, which the script replaces. */
function load(key: string): Sdk {
  const waiting: unknown[][] = [];
  page.AppsFlyerSdkObject = 'AF';
  page.AF ??= Object.assign((...call: unknown[]) => void waiting.push([Date.now(), ...call]), { q: waiting });
  Object.assign(page.AF, { id: { banners: { key } }, plugins: {} });
  document.head.append(Object.assign(document.createElement('script'), { src: SCRIPT, async: true }));
  return (...call) => page.AF?.(...call);
}
