import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap, provideRouter } from '@angular/router';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { Answers, facadeWith, offline, refusal, restaurant } from '../../../core/facade/facade-fixture';
import { DefaultTranslations } from '../../../core/i18n/default-translations';
import { Order } from '../../../core/models/order.model';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { markAsHandled } from '../../../core/util/handled-failure';
import { screenOf } from '../../../core/util/screen-fixture';
import { CustomCurbsideArrivalConfirmationComponent } from './custom-curbside-arrival-confirmation.component';

const place = restaurant(101, { telephone: '(937) 555 0102' });
const placed = (data: object = {}) =>
  new Order({
    ...{ id: 'o1', oloid: '77', vendorid: 101, restaurant: place, readytime: '20270308 17:30' },
    ...{ status: 'In Progress', timemode: 'asap', deliverymode: 'curbside', arrivalstatus: 'Not Arrived' },
    ...data,
  } as object);
const held = (data: object = {}) => placed({ status: 'Pending Manual Fire', ...data });

/** A failure that another part of the app has shown. */
function handled<T>(failure: T): T {
  markAsHandled(failure);
  return failure;
}

/** Opens the page as the link in the e-mail does. */
async function open(order: Order | Error, answers: Answers = {}) {
  vi.useFakeTimers();
  const snapshot = { paramMap: convertToParamMap({ id: 'o1' }) };
  TestBed.configureTestingModule({
    providers: [provideRouter([]), provideTranslateService(), { provide: ActivatedRoute, useValue: { snapshot } }],
  });
  const submitUserArrived = placed({ arrivalstatus: 'Arrived' });
  const submitManulFire = new Order({
    ...order,
    restaurant: undefined,
    status: 'In Progress',
    success: true,
  } as object);
  const facade = facadeWith({ order, submitUserArrived, submitManulFire, ...answers });
  TestBed.inject(TranslateService).setTranslation('en', DefaultTranslations);
  TestBed.inject(TranslateService).use('en');
  const report = vi.spyOn(TestBed.inject(EventStateActions), 'genericEvent');
  const fixture = TestBed.createComponent(CustomCurbsideArrivalConfirmationComponent);
  const enter = async () => {
    fixture.componentInstance.ionViewWillEnter();
    await vi.runAllTimersAsync();
    fixture.detectChanges();
  };
  const screen = screenOf(fixture);
  const told = () => facade.sent.filter((name) => name.startsWith('submit'));
  const reports = () => report.mock.calls.map(([{ event }]) => event);
  await enter();
  return { ...facade, enter, told, reports, heading: () => screen.text('h1') };
}

const IS_HERE = 'You are checked-in!';
const CALL = 'Please Give Us A Call';
const [release, arrive] = ['submitManulFire', 'submitUserArrived'];

test.each<[string, object, string[], string]>([
  ['gets the arrival', {}, [arrive], IS_HERE],
  [
    'gets the arrival even if the order has no arrival status',
    { deliverymode: 'pickup', arrivalstatus: null },
    [arrive],
    IS_HERE,
  ],
  ['gets no second arrival', { arrivalstatus: 'ARRIVED' }, [], IS_HERE],
  ['gets no arrival after the food was handed over', { arrivalstatus: 'delivered' }, [], IS_HERE],
  ['starts a meal for the counter', { status: 'Pending Manual Fire', deliverymode: 'pickup' }, [release], IS_HERE],
  ['starts a meal for the car, and gets the arrival', { status: 'Pending Manual Fire' }, [release, arrive], IS_HERE],
  [
    'starts an order that waited for the guest',
    { status: 'Pending Manual Fire', timemode: 'manualfire' },
    [release],
    IS_HERE,
  ],
  ['has already started the order', { timemode: 'manualfire' }, [], IS_HERE],
  ['has already handed over the food', { status: 'Completed' }, [], 'Picked Up'],
  ['has cancelled the order', { status: 'Canceled', arrivalstatus: 'Arrived' }, [], 'Canceled'],
])('the restaurant %s', async (_, data, requests, words) => {
  const { told, heading, enter, alerts } = await open(placed(data));
  expect([told(), heading()]).toEqual([requests, words]);
  await enter();
  expect([told(), alerts()]).toEqual([requests, []]);
});

test('shows the arrival as reported only after the restaurant has received it', async () => {
  let answer: unknown = refusal(202);
  const { heading, alerts, enter, told, reports } = await open(placed(), { submitUserArrived: () => answer });
  expect(heading()).toBe(CALL);
  expect(alerts()[0].description![0]).toContain('call <a class="link" href="tel:(937) 555 0102">(937) 555 0102</a> to');
  expect(reports()).toEqual(['Curbside_Arrival_email']);

  answer = placed({ arrivalstatus: 'Arrived' });
  await enter();
  expect([heading(), told().length]).toEqual([IS_HERE, 2]);
  expect(reports()).toEqual(['Curbside_Arrival_email', 'Curbside_Arrival']);
});

test.each<[string, Order | Error, Answers, number]>([
  ['order does not load', offline() as never, {}, 0],
  ['session of the member has ended', handled(offline()) as never, {}, 0],
  ['session ends before the kitchen starts the order', held(), { submitManulFire: handled(offline()) }, 1],
  ['kitchen cannot be reached', held(), { submitManulFire: offline() }, 1],
  ['kitchen refuses', held(), { submitManulFire: held({ success: false }) }, 1],
])('asks the guest to call if the %s', async (_, order, answers, alertCount) => {
  const { heading, alerts, told } = await open(order, answers);
  expect([heading(), alerts().length]).toEqual([CALL, alertCount]);
  expect(told()).not.toContain(arrive);
});
