/*
 * Reads the URL's parameters once the page is constructed, and leads the guest to a sign-in, an
 * account transfer or a new order. `receive` chooses the path by the configured provider and by
 * whether a code or token is present. Sign-ins first check the returned `state` with
 * `acceptReturn`, and then authenticate and leave the page. Transfers ask the guest instead, and
 * fall back to starting an order without signing in. Failures end in a message and another page,
 * and navigation replaces this page's history entry.
 */
import { Location } from '@angular/common';
import { DestroyRef, Directive, Injector, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Params, Router } from '@angular/router';
import { asapScheduler, map, observeOn, tap } from 'rxjs';
import { GorvelLocationService } from '../api/gorvel-location.service';
import { askGuest, tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { SharedComponentService } from '../handoff/shared-component.service';
import { OloIDPService } from '../identity/olo-idp.service';
import { PunchhLogin, SessionMLogin, SocialLoginRequest, ThanxLogin } from '../models/credential.model';
import { DeliveryAddress } from '../models/delivery.model';
import { Restaurant } from '../models/restaurant.model';
import { GorvelSSOProvider } from '../providers/sso-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { SsoProviderType } from '../settings/provider-kinds';
import { WayBack } from '../shell/way-back.service';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Logger } from '../util/logger.service';
import { orderingFailure } from '../util/ordering-failure';
import { acceptReturn } from '../util/sign-in-marker';

const SIGN_IN_PAGE = '/account/login';

/**
 * Handles guests from other sites, and then redirects them. They come from an external sign-in page, or from a site of
 * the brand, with a token or with the restaurant and address of an order.
 */
@Directive()
export abstract class SsoCallbackPageBase {
  protected readonly actions = inject(AppStateActions);
  protected readonly router = inject(Router);
  protected readonly state = inject(AppStateSelectors).now;
  private readonly locations = inject(GorvelLocationService);
  private readonly provider = inject(GorvelSSOProvider);
  private readonly orderTime = inject(SharedComponentService);
  private readonly olo = inject(OloIDPService);
  /**
   * Kept for the Azure service, which is loaded later by a dynamic import. By then `inject()`
   * can't be used, because the constructor has finished.
   */
  private readonly injector = inject(Injector);
  private readonly wayBack = inject(WayBack);
  private readonly logger = new Logger('SsoCallbackPageBase');

  /** The handling of the URL's parameters, or a new sign-in; `undefined` if there is neither. */
  protected work?: Promise<void>;

  constructor() {
    const route = inject(ActivatedRoute);
    const address = inject(Location);
    const isAzure = CoreEnvironment.ssoProvider === SsoProviderType.AZURE;
    // Parses the fragment like a query: "access_token=t&state=s" becomes `{ access_token: 't',
    // state: 's' }`. A missing fragment gives an empty object, and the last of several equal names
    // wins.
    const hash = route.fragment.pipe(map((text) => Object.fromEntries(new URLSearchParams(text ?? ''))));
    // The order of the steps matters: the URL is shortened at once, while the parameters already
    // read travel on to `receive`. That call comes later, when the subclass's fields exist, and
    // doesn't happen if the page is destroyed first.
    (isAzure ? hash : route.queryParams)
      .pipe(
        // Removes the code or token from the URL, so that Back can't reuse it.
        tap(() => address.replaceState(address.path().split('?')[0], '', address.getState())),
        // Wait until subclasses are constructed.
        observeOn(asapScheduler),
        takeUntilDestroyed(inject(DestroyRef)),
      )
      .subscribe((params) => (this.work = this.receive(params)));
  }

  /** Deletes the data of a failed sign-in. */
  protected abstract forgetAttempt(): void;

  /**
   * Azure and Cognito react only to their own parameter, and otherwise return `undefined`. For the
   * other providers a code takes precedence over a token. With neither, an order is started, which
   * opens "/location" if no restaurant is named.
   */
  protected receive(params: Params): Promise<void> | undefined {
    const { code, access_token: token } = params;
    switch (CoreEnvironment.ssoProvider) {
      case SsoProviderType.AZURE:
        return token ? this.signInAtAzure(params) : undefined;
      case SsoProviderType.COGNITO:
        return code ? this.exchange(params) : undefined;
      default:
        if (code) return this.signIn(params);
        return token ? this.transfer(params) : this.createBasket(params);
    }
  }

  /** Returns to the page before the sign-in, or else opens `otherwise`. */
  async rerouteUser(otherwise = '/'): Promise<void> {
    await this.replacePage(this.wayBack.address() ?? otherwise);
  }

  /** Replaces this page in the history, because it can't be used twice. */
  protected replacePage(path: string): Promise<boolean> {
    return this.router.navigateByUrl(path, { replaceUrl: true });
  }

  protected async askToSignInAgain(): Promise<void> {
    // The attempt's data is deleted before the login page opens, so a new sign-in doesn't start
    // with it. The message comes last and appears over that page.
    this.forgetAttempt();
    await this.replacePage(SIGN_IN_PAGE);
    await tellGuest(this.actions, { title: 'Sign In', text: 'Please sign in again.' });
  }

  protected async showRefusal(): Promise<void> {
    this.forgetAttempt();
    // Unlike `askToSignInAgain`, this waits for the guest to close the message before it leaves
    // the page.
    await tellGuest(this.actions, {
      title: 'Unable To use External Sign On',
      text: 'We had trouble retrieving your external profile.',
      button: 'Okay',
      ionAlert: true,
    });
    await this.rerouteUser();
  }

  /**
   * Wraps the code in the login type of the configured provider. Null means that the provider has
   * no such login, and `signIn` then handles it like a return that wasn't accepted.
   */
  protected generateAuthentication(code: string): ThanxLogin | PunchhLogin | SessionMLogin | null {
    switch (CoreEnvironment.ssoProvider) {
      case SsoProviderType.THANX:
        return new ThanxLogin({ code });
      case SsoProviderType.PUNCHH:
        return new PunchhLogin({ code });
      case SsoProviderType.SESSIONM:
        return new SessionMLogin({ code });
      default:
        return null;
    }
  }

  /** Starts an order with data from another site of the brand. */
  protected async createBasket(params: Params): Promise<void> {
    const restaurant = await this.restaurantOf(params['loc_extref']);
    // `undefined` covers both a missing reference and a failed lookup, so the guest can choose a
    // restaurant in either case.
    if (!restaurant) return void this.replacePage('/location');
    // The street decides whether this is a delivery. Without it, `address` is null and so is the
    // mode passed below, even if the query contains a city or zip code.
    const address = params['street_address'] ? deliveryAddress(params) : null;
    try {
      await this.actions.createBasket(restaurant, null, address && restaurant.getDeliveryMode(), address);
    } catch (failure) {
      // Failures are handled here and not rethrown, so callers such as `transfer` can return this
      // promise without handling a failed basket themselves.
      return this.errorSettingBasket(failure);
    }
    const menu = `/location/${restaurant.slug}/menu`;
    // Waits for the menu to open, so that the choice of a time appears over it. The redirect is
    // set without waiting for that choice.
    await this.replacePage(menu);
    // Choosing another time is optional.
    this.orderTime.showTimeModeSelection().catch(() => undefined);
    this.actions.setRedirect(menu);
  }

  /**
   * Shows the failure's message as plain text, because its wording isn't fixed here. "/order"
   * opens only after the guest has closed the message.
   */
  protected async errorSettingBasket(failure: unknown): Promise<void> {
    await tellGuest(this.actions, {
      title: "Sorry, something's wrong",
      text: `There was an error: ${orderingFailure(failure).message}`,
      isPlainText: true,
      button: 'Okay',
    });
    await this.replacePage('/order');
  }

  /**
   * Accepts only codes of a sign-in that was started here. Otherwise a link could sign the guest in to an attacker's
   * account.
   */
  private async exchange({ code, state }: Params): Promise<void> {
    // Comes before the exchange, so a code with an unaccepted `state` is never sent to the
    // provider.
    if (!acceptReturn(state)) return this.askToSignInAgain();
    try {
      const page = CoreEnvironment.cognitoCallbackRedirectUri ?? '';
      const signIn = () => this.provider.authWithAccessCode(code, page);
      // An empty result counts as a failure too. Throwing inside the `try` sends it through the
      // same logging and refusal as a rejected call.
      if (!(await this.actions.signInWith(signIn))) throw new Error('Nobody has been signed in.');
    } catch (failure) {
      this.logger.error('A sign-in at another service has failed', failure);
      return this.showRefusal();
    }
    return this.rerouteUser();
  }

  private async signIn({ code, state }: Params): Promise<void> {
    const credentials = this.generateAuthentication(code);
    // Both cases end before `authenticate` is called, so the current session isn't touched by this
    // method.
    if (!acceptReturn(state) || !credentials) return this.askToSignInAgain();
    try {
      await this.actions.authenticate(credentials);
    } catch {
      return this.askToSignInAgain();
    }
    // "/location" is only the fallback: a remembered page from before the sign-in takes
    // precedence.
    return this.rerouteUser('/location');
  }

  private async signInAtAzure({ access_token: token, state }: Params): Promise<void> {
    if (!acceptReturn(state)) return this.askToSignInAgain();
    try {
      // Loaded on demand, so that only guests who return from Azure need this code. A failed load
      // is caught below like a failed sign-in.
      const { GorvelLegacyIDPService } = await import('../identity/gorvel-legacy-idp.service');
      const { contactNumber } = await this.injector.get(GorvelLegacyIDPService).azureUserinfo(token);
      // Signs out only after the profile has been read, so a token that fails there leaves the
      // current member signed in. If the next call fails, the guest is signed out already.
      await this.signOutMember();
      await this.actions.authenticateWithSocial({ access_token: token, contactnumber: contactNumber });
    } catch {
      return this.askToSignInAgain();
    }
    return this.rerouteUser('/location');
  }

  /** Signs in with a token after asking the guest, because the token may come from an attacker's link. */
  private async transfer(params: Params): Promise<void> {
    const request = { providertoken: params['access_token'], provider: CoreEnvironment.oauthProvider };
    try {
      const member = await this.olo.getOrCreateFromSocial(new SocialLoginRequest(request));
      // `||` also skips an empty first name, so the title then shows the e-mail address. The guest
      // needs one of them to recognize the account.
      const title = `Continue as ${member.firstname || member.emailaddress}?`;
      const text = this.state().authentication ? 'You will be signed out of the account that is open now.' : null;
      const isConfirmed = await askGuest(this.actions, { title, text, button: 'Continue', closeButton: 'No' });
      // Declining keeps the current session and still starts the order, but `go_to` no longer has
      // any effect.
      if (!isConfirmed) return await this.createBasket(params);
      // Must follow the confirmation; otherwise a guest who declines would lose the open session.
      await this.signOutMember();
      await this.actions.siteTransferAuth(params);
    } catch {
      // A failed lookup or transfer shows no message of its own. The guest continues with the
      // order without the transferred account.
      return this.createBasket(params);
    }
    // After a successful transfer, `go_to` takes precedence over order data: "recent" opens the
    // recent orders, and another non-empty value opens "/order". The basket is started only
    // without it.
    if (!params['go_to']) return this.createBasket(params);
    await this.replacePage(params['go_to'] === 'recent' ? '/order/recent' : '/order');
  }

  private async signOutMember(): Promise<void> {
    if (this.state().authentication) await this.actions.userLoggedOut();
  }

  private async restaurantOf(reference?: string): Promise<Restaurant | undefined> {
    if (!reference) return undefined;
    try {
      return await this.locations.locationByRef(reference);
    } catch (failure) {
      // Not awaited, so `createBasket` opens "/location" while the message is shown. Closing the
      // message then opens "/order".
      void this.errorSettingBasket(failure);
      return undefined;
    }
  }
}

/**
 * Copies the query's values unchanged, and leaves absent ones undefined. Called only when a street
 * address is present.
 */
function deliveryAddress(params: Params): DeliveryAddress {
  return new DeliveryAddress({
    id: params['delivery_id'],
    building: params['building'],
    streetaddress: params['street_address'],
    city: params['city'],
    state: params['state'],
    zipcode: params['zipcode'],
    specialinstructions: params['special_instructions'],
  });
}
