import { inputBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { provideTranslateService } from '@ngx-translate/core';
import { Answers, basketAt, facadeWith, refusal, restaurant } from '../../core/facade/facade-fixture';
import { BasketProduct } from '../../core/models/basket-product.model';
import { Basket } from '../../core/models/basket.model';
import { Product } from '../../core/models/product.model';
import { TimeWanted } from '../../core/models/time-wanted.model';
import { screenOf } from '../../core/util/screen-fixture';
import { changeSettings } from '../settings/environment';
import { CustomModeSelectionComponent } from './custom-mode-selection.component';

const business = { type: 'business', ranges: [{ start: '20261221 10:00', end: '20261221 22:00' }] };
const shop = restaurant(101, {
  isavailable: true,
  supportsonlineordering: true,
  supportscurbside: true,
  supportsdinein: true,
  supportsdispatch: true,
  supportedtimemodes: ['asap', 'advance'],
  calendars: { calendar: [business] },
} as object);
const bag = (data: object = {}) =>
  basketAt(101, {
    restaurant: shop,
    deliverymode: 'pickup',
    timemode: 'asap',
    products: [new BasketProduct({ name: 'Fries' })],
    earliestreadytime: '20261221 12:10',
    ...data,
  });
const curbside = { deliverymode: 'curbside' };

interface Setup extends Answers {
  basket?: Basket;
  clock?: string;
}

/** Opens the dialog with the real facade. `answers` lists its results. */
async function setUp(step: string, { basket = bag(), clock = '12:00', ...given }: Setup = {}) {
  vi.useFakeTimers({ now: new Date(`2026-12-21T${clock}:00-05:00`) });
  const answers: unknown[] = [];
  const dismiss = async (answer: unknown) => answers.push(answer);
  const url = '/order/actions/delivery?x=1';
  const pages: string[] = [];
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: Router, useValue: { url, navigateByUrl: async (page: string) => pages.push(page) } },
      { provide: IonModalToken, useValue: { dismiss } },
    ],
  });
  const facade = facadeWith({
    asap: (current: Basket) => bag({ deliverymode: current.deliverymode }),
    deliveryMode: (_: Basket, deliverymode: string) => bag({ deliverymode }),
    timeWanted: (current: Basket, { hour, minute }: TimeWanted) =>
      bag({ deliverymode: current.deliverymode, timemode: 'advance', timewanted: `20261221 ${hour}:${minute}` }),
    ...given,
  });
  facade.dispatch('SET_BASKET', basket);
  const bindings = [inputBinding('currentMode', () => step)];
  const fixture = TestBed.createComponent(CustomModeSelectionComponent, { bindings });
  const { element: page, control } = screenOf(fixture);
  const settle = () => vi.advanceTimersByTimeAsync(20);
  await settle();
  facade.sent.length = 0;
  return {
    ...facade,
    page,
    pages,
    answers,
    next: () => control<HTMLButtonElement>('Order.continue_ordering'),
    tap: async (target: HTMLElement | string) => {
      (typeof target === 'string' ? page.querySelector<HTMLElement>(`input[value=${target}]`)! : target).click();
      await settle();
    },
    toDelivery: () => control('Order.switch_to_delivery'),
  };
}

describe('the hand-off', () => {
  test.each<[string, string[], Setup, string[], object]>([
    ['stays as it is', [], {}, [], { deliverymode: 'pickup', timemode: 'asap' }],
    ['changes', ['pickup', 'curbside'], {}, ['deliveryMode'], { ...curbside, timemode: 'asap' }],
    [
      'also sets the first available time before the restaurant opens',
      ['pickup', 'curbside'],
      { clock: '09:00' },
      ['deliveryMode', 'timeWanted'],
      { ...curbside, timemode: 'advance' },
    ],
  ])('%s', async (_, taps, setup, sent, basket) => {
    const modal = await setUp('handoff', setup);
    expect(modal.page.querySelectorAll('[type=checkbox]')).toHaveLength(2);
    for (const value of taps) await modal.tap(value);
    await modal.tap(modal.next());
    expect(modal.sent).toEqual(sent);
    expect(modal.now().basket).toMatchObject(basket);
    expect(modal.answers).toEqual([true]);
  });

  test('is offered only if it is available for all items in the bag', async () => {
    changeSettings({ hideHandoffWhenItemNotSupported: true });
    const categoryProduct = new Product({ unavailablehandoffmodes: ['curbside'] });
    const basket = bag({ products: [new BasketProduct({ categoryProduct })] });
    const { page } = await setUp('handoff', { basket, asap: basket });
    const modes = [...page.querySelectorAll<HTMLInputElement>('[type=checkbox]')].map(({ value }) => value);
    expect(modes).toEqual(['pickup']);
  });

  test('can’t be confirmed without a choice, and shows a refusal', async () => {
    const { tap, next, page, answers } = await setUp('handoff', { deliveryMode: refusal(213, 'Not at this place.') });
    await tap('pickup');
    expect(next().disabled).toBe(true);
    await tap('curbside');
    await tap(next());
    expect(page.querySelector('[role=alert]')!.textContent).toContain('Not at this place.');
    expect(answers).toEqual([]);
  });

  test('can be changed to a delivery, even if the delivery search is already open', async () => {
    const { tap, toDelivery, answers, pages } = await setUp('handoff');
    await tap(toDelivery());
    expect([answers, pages]).toEqual([[false], ['/order', '/order/actions/delivery']]);
  });
});

describe('the time', () => {
  test('keeps the address of a delivery', async () => {
    const address = { streetaddress: '1 Main St' };
    const dispatch = { deliverymode: 'dispatch' };
    const { tap, next, answers, sent, now } = await setUp('time', {
      basket: bag({ ...dispatch, deliveryaddress: address }),
      asap: bag({ ...dispatch, deliveryaddress: address }),
      dispatchAddress: (_: Basket, deliveryaddress: object) => bag({ ...dispatch, deliveryaddress }),
    });
    await tap('later');
    expect(now().basket?.deliveryaddress).toBeUndefined();
    await tap(next());
    expect(sent).toEqual(['timeWanted', 'dispatchAddress']);
    expect(now().basket?.deliveryaddress).toMatchObject(address);
    expect(answers).toEqual([true]);
  });

  test('keeps the dialog open after a refusal', async () => {
    const { tap, next, answers } = await setUp('time', { clock: '09:00', timeWanted: refusal(206) });
    await tap(next());
    expect(answers).toEqual([]);
  });
});
