/*
 * Puts real payment tiles into a small page and checks how they split the total, choose a provider
 * for the card fields and send a payment. `open` prepares each test: it answers requests through a
 * fake facade, fills the basket, installs fake provider scripts and then creates the page. A tile
 * that is selected reports to the page, which publishes the choice to all tiles through one shared
 * subject. The tests then act on the tile instances or on the page's elements. The order inside
 * `open` matters, because tiles can begin to load their provider as soon as they are rendered.
 */
import { Component, NgZone } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject } from 'rxjs';
import { ApplePayServiceDIToken } from '../../../core/checkout/apple-pay';
import { PaymentChange, PaymentContainer } from '../../../core/checkout/payment-container.model';
import type { PaymentMethodBase } from '../../../core/checkout/payment-method.base';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { Answers, basketAt, facadeWith, restaurant } from '../../../core/facade/facade-fixture';
import { BillingAccount, BillingScheme } from '../../../core/models/billing.model';
import { Settings } from '../../../core/settings/settings';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { screenOf } from '../../../core/util/screen-fixture';
import { TemplateService } from '../../../core/util/template.service';
import { CustomPaymentMethodComponent } from './custom-payment-method.component';

/** Publishes the selected tile like the checkout page. */
@Component({
  template: `@for (container of containers; track container) {
    <app-custom-payment-method
      [type]="container.type"
      [billingScheme]="container.billingScheme"
      [billingSchemeAccount]="container.billingSchemeAccount"
      [paymentContainer]="container"
      [paymentList]="containers"
      [selectedSubject]="selected"
      [remainingBalance]="20"
      [rendersHidden]="rendersHidden"
      (selectedEvent)="publish($event)"
    />
  }`,
  imports: [CustomPaymentMethodComponent],
})
class PageComponent {
  /**
   * `open` has to set both static fields before it creates the page. The instance copies them when
   * it is constructed, so a later change doesn't reach a page that is already open.
   */
  static containers: PaymentContainer[];
  static rendersHidden = true;
  readonly containers = PageComponent.containers;
  readonly rendersHidden = PageComponent.rendersHidden;
  /**
   * All tiles get this same subject, so each of them learns when another one is selected. It
   * starts with an empty change, which means that no tile is selected.
   */
  readonly selected = new BehaviorSubject(new PaymentChange());

  publish(tile: PaymentMethodBase) {
    this.selected.next(new PaymentChange(tile));
  }
}

/**
 * Without `account` the tile stands for a new payment, and with one for a saved card. Each call
 * builds a new container, so two tiles of the same type share no state.
 */
const tile = (type: string, account?: object) =>
  new PaymentContainer({
    type,
    billingScheme: new BillingScheme({
      id: 1,
      supportsfulladdresscollection: false,
      fields: [{ name: 'pin' }] as object[],
    }),
    billingSchemeAccount: account ? new BillingAccount(account) : null,
  });

/**
 * The base for each test. `open` spreads a test's own settings over it, so a test names just the
 * keys that differ.
 */
const SETTINGS: Settings = {
  requirePCI: true,
  activePciCheckoutProduct: 'PCI_PROXY',
  fallbackPciCheckoutProduct: 'PCI_PROXY',
  pciProxyJs: '/proxy.js',
  oloCheckoutJs: '/frame.js',
  giftCardTypes: ['giftcard', 'House Cards'],
};

/** Fakes the outside scripts. Both are ready at once, and the proxy checks the fields as `card` says. */
function installScripts(card: { cardNumber: boolean; cvv: boolean }, missing: string[]) {
  // Keeps one action for each event name, so a second `on` with the same name replaces the first.
  // The returned `actions` let the fake or a test fire an event by hand.
  const events = () => {
    const actions: Record<string, (data: unknown) => void> = {};
    return { on: (name: string, action: (data: unknown) => void) => (actions[name] = action), actions };
  };
  const inline = events();
  // An invalid field also has the length 0, so it counts as empty and not as mistyped.
  const field = (valid: boolean) => ({ valid, length: valid ? 16 : 0 });
  // `ready` fires from a timer, and its action is looked up at that moment. Code that registers
  // its action right after `initialize` is therefore still called.
  const frame = {
    ...events(),
    submit: vi.fn(),
    initialize: vi.fn(() => void setTimeout(() => frame.actions['ready'](null))),
  };
  // A missing script doesn't reject. It resolves with `loaded: false`, so the tiles have to check
  // the result.
  vi.spyOn(TestBed.inject(TemplateService), 'loadScript').mockImplementation(async (script) => ({
    ...{ script, status: '' },
    loaded: !missing.includes(script),
  }));
  Object.assign(window, {
    Olo: {
      // An ordinary function, because an arrow function can't be called with `new`. The object
      // that it returns becomes the result of `new`, so the tile and the test hold the same frame.
      CheckoutFrame: function () {
        return frame;
      },
    },
    Inline: {
      ...inline,
      initTokenize: () => void setTimeout(() => inline.actions['ready'](null)),
      setStyle: vi.fn(),
      setPlaceholder: vi.fn(),
      // Reports the check first, and success just if both fields are valid. With `cardNumber:
      // false` and `cvv: true`, `validate` gets `hasErrors: true` and the lengths 0 and 16, and
      // `success` doesn't fire.
      submit() {
        const fields = { cardNumber: field(card.cardNumber), cvv: field(card.cvv) };
        inline.actions['validate']({ hasErrors: !card.cardNumber || !card.cvv, fields });
        if (card.cardNumber && card.cvv) inline.actions['success']({ transactionId: 't1' });
      },
    },
  });
  return frame;
}

interface Options {
  settings?: Settings;
  /**
   * Keyed by the name of the request. They replace the default answers in `open`, and an `Error`
   * stands for a failed request.
   */
  answers?: Answers;
  query?: Record<string, string>;
  card?: { cardNumber: boolean; cvv: boolean };
  /**
   * The addresses of scripts that report that they weren't loaded.
   */
  missing?: string[];
  rendersHidden?: boolean;
}

async function open(containers: PaymentContainer[], options: Options = {}) {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: { snapshot: { queryParamMap: convertToParamMap(options.query ?? {}) } } },
      { provide: ApplePayServiceDIToken, useValue: { isAvailableForIOS: () => false } },
    ],
  });
  // The transaction has the same id that the fake proxy reports on success. Its aliases are what a
  // new card is expected to send instead of its number and CVV.
  const tokens = [{ transactionId: 't1', aliasCC: 'cc-1', aliasCVV: 'cvv-1' }];
  const answers = {
    binValidation: true,
    getTokenizedTransaction: tokens,
    getOloCheckoutPaymentToken: { accesstoken: 'a1', isValid: true },
    ...options.answers,
  };
  const { dispatch, sent } = facadeWith(answers, { ...SETTINGS, ...options.settings });
  // Split payments are on, because one test divides the total between a gift card and a credit
  // card.
  dispatch(AppStateActions.SET_LOCATION, restaurant(1, { supportssplitpayments: true }));
  // Dispatches a whole new basket. Tests also call it while the tiles are open, to see them divide
  // the total again.
  const setTotal = (total: number) => dispatch(AppStateActions.SET_BASKET, basketAt(1, { total, tip: 2 }));
  setTotal(20);
  const frame = installScripts(options.card ?? { cardNumber: true, cvv: true }, options.missing ?? []);
  // The spy is in place before the page exists, so events from the start of a provider are counted
  // too.
  const genericEvent = vi.spyOn(TestBed.inject(EventStateActions), 'genericEvent');
  PageComponent.containers = containers;
  PageComponent.rendersHidden = options.rendersHidden ?? true;
  const fixture = TestBed.createComponent(PageComponent);
  // The containers get their tiles while the page renders, so `instance` can be read only after
  // this wait.
  await fixture.whenStable();
  const tiles = containers.map(({ instance }) => instance as CustomPaymentMethodComponent);
  // Waits for the first tile that is loading a provider. If no tile is, `find` gives `undefined`
  // and the test goes on at once. With `rendersHidden: false` loading begins at the selection, so
  // those tests wait for it themselves.
  if (PageComponent.rendersHidden) await tiles.map(({ ccProxyInitBusy }) => ccProxyInitBusy).find(Boolean);
  const { element: page, tap } = screenOf(fixture);
  return { tiles, page, tap, sent, setTotal, frame, genericEvent };
}

/**
 * A dash marks a tile that isn't selected, which keeps it apart from a selected tile that pays 0.
 */
const amounts = (tiles: PaymentMethodBase[]) => tiles.map((tile) => (tile.isSelected ? tile.getAmount() : '-'));

test('the selected tiles share the total, also after it has changed', async () => {
  const saved = { accountid: 'g1', cardsuffix: '0771', balance: { success: true, balance: 12.5 } };
  const { tiles, setTotal } = await open([
    tile('House Cards', saved),
    tile('creditcard', { accountid: 'c1', cardtype: 'VISA' }),
    tile('payinstore'),
    tile('external'),
  ]);
  const [gift, card, till, wallet] = tiles;
  // The card is selected first, but the gift card still pays first: 12.5 of the 20 dollars come
  // from its balance, and the card keeps the remaining 7.5.
  card.select();
  gift.select();
  expect(amounts(tiles)).toEqual([12.5, 7.5, '-', '-']);
  // The gift card now covers everything. Nothing is left for the credit card, so it loses its
  // selection and is disabled, while paying in the store remains possible as a replacement.
  setTotal(12.5);
  expect([amounts(tiles), card.isDisabled(), till.isDisabled()]).toEqual([[12.5, '-', '-', '-'], true, false]);
  // 0.5 dollars are open again, which is enough to enable the card.
  setTotal(13);
  expect(card.isDisabled()).toBe(false);
  // This payment and the one in the store don't share the total. Each replaces the other selected
  // tiles and takes all 13 dollars.
  wallet.select();
  expect(amounts(tiles)).toEqual(['-', '-', '-', 13]);
  till.select();
  expect(amounts(tiles)).toEqual(['-', '-', 13, '-']);
  // Tiles that aren't selected answer `null`, so submitting all of them yields just the payments
  // to send. The tip of 2 comes from the basket.
  expect(await Promise.all(tiles.map((each) => each.submit(true)))).toMatchObject([
    null,
    null,
    { billingmethod: 'cash', amount: 13, tipportion: 2 },
    null,
  ]);
});

// Each row has a name, the options, the expected provider and the expected number of reported
// events, which is 0 if left out. A provider of `null` means that no card fields could be set up.
test.each<[string, Options, string | null, number?]>([
  ['the setting', {}, 'PCI_PROXY'],
  ['an address wins', { query: { pci_payment_override: 'OLO_CHECKOUT_JS' } }, 'OLO_CHECKOUT_JS'],
  [
    'a frame that can not begin',
    { query: { pci_payment_override: 'OLO_CHECKOUT_JS' }, answers: { getOloCheckoutPaymentToken: new Error() } },
    'PCI_PROXY',
    1,
  ],
  [
    'a frame without an address',
    { settings: { oloCheckoutJs: '', activePciCheckoutProduct: 'OLO_CHECKOUT_JS' } },
    'PCI_PROXY',
  ],
  ['the frame, when the proxy has no address', { settings: { pciProxyJs: '' } }, 'OLO_CHECKOUT_JS'],
  ['no script at all', { missing: ['/proxy.js'] }, null],
  ['hosted fields are off', { settings: { requirePCI: false } }, null],
])('selects the provider of the card fields: %s', async (_, options, provider, failures = 0) => {
  const { tiles, page, genericEvent } = await open([tile('creditcard')], options);
  expect([tiles[0].currentPCI, genericEvent.mock.calls.length]).toEqual([provider, failures]);
  // The rest concerns the rows without a provider.
  if (provider) return;
  // No order may be sent without a card.
  tiles[0].select();
  // `submit` is checked separately, so that a caller who skips `valid` gets an error as well.
  await expect(tiles[0].valid()).rejects.toThrow('Card entry could not be loaded');
  await expect(tiles[0].submit(true)).rejects.toThrow();
  expect(page.textContent).toContain('Card entry could not be loaded.');
});

test('the provider gets the fields of a new card when they are rendered, which is at the first selection at the latest', async () => {
  const saved = tile('creditcard', { accountid: 'c1', cardtype: 'VISA' });
  const { tiles, page } = await open([saved, tile('creditcard')], { rendersHidden: false });
  const [old, card] = tiles;
  // Asks the page anew at each call, because the fields appear during the test. The id comes from
  // the new card's own fields.
  const fields = () => !!page.querySelector(`#${card.cardFields.placeholderId('cardNumber')}`);
  expect([fields(), card.currentPCI]).toEqual([false, null]);
  // Angular updates the page after a tap.
  const choose = (chosen: PaymentMethodBase) => TestBed.inject(NgZone).run(() => chosen.select());
  choose(card);
  // Read after the selection, since that is what starts the loading here.
  await card.ccProxyInitBusy;
  expect([fields(), card.currentPCI]).toEqual([true, 'PCI_PROXY']);
  // Another selection must not remove the fields, because the provider has been set up on these
  // elements.
  choose(old);
  expect(fields()).toBe(true);
});

test('an order by card does not wait forever for a script without a response', async () => {
  const containers = [tile('payinstore'), tile('creditcard')];
  const { tiles, page } = await open(containers, { rendersHidden: false });
  // `open` needed the fake, but from here the real loading has to run into its time limit. This
  // works because the tile hasn't asked for its script yet.
  vi.mocked(TestBed.inject(TemplateService).loadScript).mockRestore();
  // Comes after `open`, which relies on real timers, and before the selection, so that the time
  // limit runs on the fake clock.
  vi.useFakeTimers();
  TestBed.inject(NgZone).run(() => tiles[1].select());
  // The expectation is attached before the clock moves. Otherwise the promise would reject while
  // nothing handles it.
  const isRefused = expect(tiles[1].valid()).rejects.toThrow('Card entry could not be loaded');
  await vi.advanceTimersByTimeAsync(30_000);
  await isRefused;
  expect(page.textContent).toContain('Try Again');
});

test('a new card is sent by its aliases, or refused if a field is missing', async () => {
  const { tiles } = await open([tile('creditcard')]);
  const [card] = tiles;
  card.select();
  // The hosted fields are valid here, but the expiration and the zip code, which belong to the
  // tile's own form, are still empty.
  await expect(card.valid()).rejects.toThrow('Please check your payment information');
  // The form holds the date without a slash: `0150` is January 2050, hence the `expiryyear` below.
  card.paymentForm!.patchValue({ expiration: '0150', zip: '45402' });
  await card.valid();
  expect(await card.submit(true)).toMatchObject({ cardnumber: 'cc-1', cvv: 'cvv-1', expiryyear: '2050', amount: 20 });
});

test('an empty hosted field is marked, and no request is sent', async () => {
  const { tiles, page, sent } = await open([tile('creditcard')], { card: { cardNumber: false, cvv: true } });
  tiles[0].select();
  await expect(tiles[0].valid()).rejects.toThrow();
  await vi.waitFor(() => expect(page.textContent).toContain('Credit card number is required.'));
  expect(page.textContent).not.toContain('CVV is required.');
  // The proxy has refused the fields, so there is no transaction to ask aliases for.
  expect(sent).not.toContain('getTokenizedTransaction');
});

test('the frame gets the basket, sends the order itself and reports its first error', async () => {
  const { tiles, frame } = await open([tile('creditcard')], { query: { pci_payment_override: 'OLO_CHECKOUT_JS' } });
  expect(frame.initialize).toHaveBeenCalledWith(expect.objectContaining({ basketGuid: 'b1' }));
  const send = tiles[0].getCheckoutOverrideFunc({ firstname: 'Ann' } as never)!;
  // Not awaited, because the promise stays open until the frame fires an event, which the test
  // does below.
  const refused = send();
  expect(frame.submit).toHaveBeenCalledWith({ id: 'b1', firstname: 'Ann', accessToken: 'a1' });
  frame.actions['error']([
    { code: 202, description: 'Invalid CVV' },
    { code: 1, description: 'Other' },
  ]);
  await expect(refused).rejects.toMatchObject({ code: 202, error: 'Invalid CVV' });
  // The same function can send again after a refusal, and the new attempt gets its own result.
  const placed = send();
  frame.actions['success']({ id: 'o1' });
  expect(await placed).toMatchObject({ id: 'o1' });
});

describe('a gift card', () => {
  // Setting `value` in code fires no events, so both that a browser would send are dispatched by
  // hand. If several fields have the label, the first one in the page is used.
  const enter = (page: HTMLElement, label: string, value: string) => {
    const field = page.querySelector<HTMLInputElement>(`[aria-label="${label}"]`)!;
    field.value = value;
    field.dispatchEvent(new Event('input'));
    field.dispatchEvent(new Event('change'));
  };
  const balanceOf = (answer: unknown) => vi.fn(async () => answer);
  // `giftCardBalance` is a plain answer, an `Error`, or a mock whose calls can be counted. The
  // `change` event of the PIN field comes before the tap, as when a guest leaves the field by
  // tapping the button.
  const lookUp = async (giftCardBalance: unknown, containers = [tile('giftcard')]) => {
    const opened = await open(containers, { answers: { giftCardBalance } });
    enter(opened.page, 'Gift card number', '6009 1250');
    enter(opened.page, 'PIN of the gift card', '1234');
    await opened.tap('Add Card');
    return opened;
  };

  test('is checked once, even if the guest leaves the PIN field by tapping the button', async () => {
    const giftCardBalance = balanceOf({ success: true, balance: 12.5 });
    const { tiles, page } = await lookUp(giftCardBalance);
    await vi.waitFor(() => expect(page.textContent).toContain('Balance: $12.50'));
    expect(giftCardBalance).toHaveBeenCalledTimes(1);
    // The balance is below the total of 20, so the card pays all that it has.
    expect(await tiles[0].submit(true)).toMatchObject({ billingmethod: 'storedvalue', amount: 12.5 });
  });

  // The expected message is also the name of the test. The second value is the answer to the
  // balance request.
  test.each<[string, unknown]>([
    ['Invalid card number and/or PIN code.', { success: false, balance: 0 }],
    ['Gift card has been fully redeemed.', { success: true, balance: 0 }],
    ['The card could not be checked just now. Please try again.', new Error()],
  ])('%s', async (text, answer) => {
    const { page, tiles } = await lookUp(answer);
    await vi.waitFor(() => expect(page.textContent).toContain(text));
    expect(tiles[0].isSubmitted).toBe(false);
  });

  test('can not be entered twice', async () => {
    const giftCardBalance = balanceOf({ success: true, balance: 5 });
    const { page, tap, tiles } = await lookUp(giftCardBalance, [tile('giftcard'), tile('giftcard')]);
    await vi.waitFor(() => expect(page.textContent).toContain('Balance: $5.00'));
    // The same number as in `lookUp`, but without the space, so the comparison must not depend on
    // spacing.
    enter(page, 'Gift card number', '60091250');
    // Goes straight into the form, so no `change` event comes from the PIN field.
    tiles[1].paymentForm!.controls.pin!.setValue('1234');
    await tap('Add Card');
    await vi.waitFor(() => expect(page.textContent).toContain('Gift card has already been entered.'));
    // The second card is refused without another request.
    expect(giftCardBalance).toHaveBeenCalledTimes(1);
  });
});
