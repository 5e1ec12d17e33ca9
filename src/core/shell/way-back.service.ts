import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { memberKey } from '../state/member';
import { keepText } from '../util/browser-storage';

const KEY = 'gorvel-way-back';
/** The sign-in's own pages, through which people only pass. */
const DOOR = /^\/(account|oauth)(?![^/?#])/;
/** The start, and a finder that was opened by somebody's link: these are no places of her own. */
const NO_PLACE = /^\/?$|location\?_/;

interface Place {
  address: string;
  /** Who was signed in there. */
  member: string | null;
}

/**
 * Where every sign-in leads: back to the page where she was, or from which she was sent away. Only this tab knows it, and only
 * for this visit; the session storage outlasts the way to an outside service and back. What one member has seen is no place
 * for another one.
 */
@Injectable({ providedIn: 'root' })
export class WayBack {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;

  remember(address: string): void {
    if (DOOR.test(address)) return;
    const place: Place = { address, member: memberKey(this.state().authentication) };
    keepText(sessionStorage, KEY, JSON.stringify(place));
  }

  /** For whoever is here now; nothing when there is no such page. */
  address(): string | null {
    const known = sessionStorage.getItem(KEY);
    if (!known) return null;
    const { address, member } = JSON.parse(known) as Place;
    if (NO_PLACE.test(address) || (member && member !== memberKey(this.state().authentication))) return null;
    // The phone app greets a new guest only once.
    return address.includes('app-home') ? '/order/recent' : address;
  }

  /** Opens that page, or else the given one. A step back from there doesn't ask her to sign in once more. */
  goOn(otherwise = '/'): Promise<boolean> {
    return this.router.navigateByUrl(this.address() ?? otherwise, { replaceUrl: true });
  }
}
