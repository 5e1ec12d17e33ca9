import { DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { debounceTime, delayWhen, filter } from 'rxjs';
import { AppStateSelectors } from '../core/state/app-state-selectors.service';
import { FirstPage } from '../core/util/first-page.service';

type Code = () => Promise<unknown>;

/** Milliseconds to wait after a navigation, so that the page itself loads first. */
const SETTLE_MS = 1500;

const finder: Code[] = [
  () => import('./location/custom-location.module'),
  () => import('./location/menu/custom-menu-card-grid-layout.component'),
  // The menu needs both to reload when the guest pulls it down.
  () => import('@ionic/core/components/ion-refresher-content.js'),
  () => import('@ionic/core/components/ion-refresher.js'),
  () => import('@ionic/angular/modal-controller'),
  () => import('./shared/custom-mode-selection.component'),
];
const menu: Code[] = [
  () => import('./location/custom-location.module'),
  // The "Order" buttons need this before they open the product's page.
  () => import('../core/product/product-form.service'),
  () => import('./location/product/custom-location-product.component'),
  () => import('@ionic/angular/popover-controller'),
  () => import('./order/bag/custom-bag.component'),
];
const home: Code[] = [() => import('./order/bag/custom-bag.component'), ...finder];
const rewards: Code[] = [
  () => import('@ionic/angular/modal-controller'),
  () => import('./shared/rewards/custom-reward-details/custom-reward-details.component'),
  () => import('./shared/rewards/custom-purchasable-reward-card/custom-purchasable-reward-card.component'),
];
const bag: Code[] = [
  () => import('./order/checkout/custom-checkout.module'),
  () => import('./order/confirmation/custom-confirmation-page.component'),
];

/** Pages that the tabs and the header open. */
const everywhere: Code[] = [
  () => import('./order/custom-order.module'),
  () => import('./order/recent/custom-recent.component'),
];
const ofGuest: Code[] = [
  () => import('./account/custom-account.module'),
  () => import('./account/custom-sign-in-page.component'),
];
const ofMember: Code[] = [
  () => import('./loyalty/custom-loyalty.module'),
  () => import('./loyalty/rewards/custom-rewards.component'),
];

/** The code of the pages that usually follow, by URL. The first match counts. */
const FOLLOWING: [RegExp, Code[]][] = [
  [/^\/location\/[^/]+\/menu/, menu],
  [/^\/order\/(my-bag|checkout)/, bag],
  [/^\/order\/recent/, home],
  [/^\/rewards/, rewards],
  [/^\/((order|location)(\/|$)|$)/, finder],
];

/** Loads the code of likely next pages in advance, so that only their data has to load after a tap. */
@Injectable({ providedIn: 'root' })
export class NextPages {
  private readonly router = inject(Router);
  private readonly firstPage = inject(FirstPage);
  private readonly state = inject(AppStateSelectors).now;
  private readonly destroyRef = inject(DestroyRef);

  start(): void {
    const pages = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
    const quiet = pages.pipe(
      delayWhen(() => this.firstPage.isThere),
      debounceTime(SETTLE_MS),
      takeUntilDestroyed(this.destroyRef),
    );
    quiet.subscribe(({ urlAfterRedirects }) => {
      // Don't try without a connection, because some browsers keep the failure until a reload. See
      // https://github.com/whatwg/html/issues/6768.
      if (!navigator.onLine || savesData()) return;
      const [path] = urlAfterRedirects.split(/[?#]/);
      const [, following = []] = FOLLOWING.find(([address]) => address.test(path)) ?? [];
      const code = [...following, ...everywhere, ...(this.state().authentication ? ofMember : ofGuest)];
      whenIdle(() => code.forEach((load) => load().catch(() => undefined)));
    });
  }
}

function savesData(): boolean {
  const { connection } = navigator as { connection?: { saveData?: boolean } };
  return !!connection?.saveData;
}

/** Without `requestIdleCallback`, waits half a second instead. */
function whenIdle(step: () => void): void {
  // eslint-disable-next-line own/browsers
  if ('requestIdleCallback' in window) requestIdleCallback(step, { timeout: 5000 });
  else setTimeout(step, 500);
}
