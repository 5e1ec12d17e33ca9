import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { memberKey } from '../state/member';
import { storeText } from '../util/browser-storage';

const KEY = 'gorvel-way-back';
/** Pages of the account and of the sign-in, which are never stored. */
const SIGN_IN_PAGES = /^\/(account|oauth)(?![^/?#])/;
/** The start page, and a finder that was opened by an external link. Guests don't return to them. */
const PAGES_WITHOUT_RETURN = /^\/?$|location\?_/;

interface StoredPage {
  address: string;
  /** The member who was signed in when the page was stored; `null` for a guest. */
  member: string | null;
}

/**
 * The page to which a sign-in returns: the last one, or the one that required the sign-in. Stored only for this tab and
 * visit. Session storage also survives a sign-in on another site. A member's page isn't used for another member.
 */
@Injectable({ providedIn: 'root' })
export class WayBack {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;

  remember(address: string): void {
    if (SIGN_IN_PAGES.test(address)) return;
    const page: StoredPage = { address, member: memberKey(this.state().authentication) };
    storeText(sessionStorage, KEY, JSON.stringify(page));
  }

  /** Returns the URL for the current guest or member; `null` if there is none. */
  address(): string | null {
    const known = sessionStorage.getItem(KEY);
    if (!known) return null;
    const { address, member } = JSON.parse(known) as StoredPage;
    if (PAGES_WITHOUT_RETURN.test(address) || (member && member !== memberKey(this.state().authentication)))
      return null;
    // The phone app shows its welcome page only once.
    return address.includes('app-home') ? '/order/recent' : address;
  }

  /**
   * Opens the stored page, or else `otherwise`. Replaces the sign-in in the history, so that Back doesn't
   * open it again.
   */
  returnToPage(otherwise = '/'): Promise<boolean> {
    return this.router.navigateByUrl(this.address() ?? otherwise, { replaceUrl: true });
  }
}
