import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { debounceTime, filter } from 'rxjs';

type Code = () => Promise<unknown>;

/** A page has drawn itself by then, and has asked for its data. */
const TO_SETTLE = 1500;

const finder: Code[] = [
  () => import('./location/custom-location.module'),
  () => import('./location/menu/custom-menu-card-grid-layout.component'),
  () => import('@ionic/angular/modal-controller'),
  () => import('./shared/custom-mode-selection.component'),
];
const menu: Code[] = [
  () => import('./location/custom-location.module'),
  () => import('./location/product/custom-location-product.component'),
  () => import('@ionic/angular/popover-controller'),
  () => import('./order/custom-order.module'),
  () => import('./order/bag/custom-bag.component'),
];
const bag: Code[] = [
  () => import('./order/checkout/custom-checkout.module'),
  () => import('./order/confirmation/custom-confirmation-page.component'),
];

/** What usually follows a page, with the parts that it opens at once. The first row that fits counts. */
const FOLLOWING: [RegExp, Code[]][] = [
  [/^\/location\/[^/]+\/menu/, menu],
  [/^\/order\/(my-bag|checkout)/, bag],
  [/^\/((order|location)(\/|$)|$)/, finder],
];

/** Fetches the code of the next page while the guest still reads this one, so that a tap has only data to wait for. */
@Injectable({ providedIn: 'root' })
export class NextPages {
  constructor() {
    const pages = inject(Router).events.pipe(filter((event) => event instanceof NavigationEnd));
    pages.pipe(debounceTime(TO_SETTLE), takeUntilDestroyed()).subscribe(({ urlAfterRedirects }) => {
      if (savesData()) return;
      const [path] = urlAfterRedirects.split(/[?#]/);
      const [, code] = FOLLOWING.find(([address]) => address.test(path)) ?? [];
      whenIdle(() => code?.forEach((load) => load().catch(() => undefined)));
    });
  }
}

function savesData(): boolean {
  const { connection } = navigator as { connection?: { saveData?: boolean } };
  return !!connection?.saveData;
}

/** Safari knows no idle time; there a moment more must do. */
function whenIdle(step: () => void): void {
  if ('requestIdleCallback' in window) requestIdleCallback(step, { timeout: 5000 });
  else setTimeout(step, 500);
}
