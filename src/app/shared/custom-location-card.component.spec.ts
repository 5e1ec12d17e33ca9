import { TestBed } from '@angular/core/testing';
import { provideStore } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { MapProviderService } from '../../core/maps/map-provider.service';
import { AlertModalConfig } from '../../core/models/alert-modal-config.model';
import { Restaurant } from '../../core/models/restaurant.model';
import { User } from '../../core/models/user.model';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { EventStateActions } from '../../core/state/event-state-actions.service';
import { rootReducers } from '../../core/state/root.reducers';
import { screenOf } from '../../core/util/screen-fixture';
import { changeSettings } from '../settings/environment';
import { CustomLocationCardComponent } from './custom-location-card.component';

/** A restaurant whose local time is three hours behind New York. */
function place(record: object = {}, calendars: Record<string, [start: string, end: string]> = {}) {
  const calendar = Object.entries(calendars).map(([type, [from, to]]) => ({
    type,
    ranges: [{ weekday: 'Mon', start: `20261221 ${from}`, end: `20261221 ${to}` }],
  }));
  return new Restaurant({
    id: 110,
    name: 'Capitol Square',
    streetaddress: '9 Court St',
    city: 'Salem',
    state: 'OR',
    zip: '97301',
    utcoffset: -8,
    isavailable: true,
    supportsonlineordering: true,
    canpickup: true,
    distance: 0.8,
    calendars: { calendar },
    ...record,
  });
}

function draw(location: Restaurant, inputs: object = {}) {
  const answers = { addFavoriteLocation: vi.fn(), deleteFavoriteLocation: vi.fn(), openAlertModal: vi.fn() };
  const map = { onSelectedLocationMarker: vi.fn() };
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootReducers),
      provideTranslateService(),
      { provide: AppStateActions, useValue: answers },
      { provide: MapProviderService, useValue: map },
      { provide: NativeShellService, useValue: {} },
    ],
  });
  const fixture = TestBed.createComponent(CustomLocationCardComponent);
  const heard: unknown[] = [];
  const { onSelected, orderNow, useThisLocation } = fixture.componentInstance;
  onSelected.subscribe(() => heard.push('selected'));
  orderNow.subscribe((mode) => heard.push(mode));
  useThisLocation.subscribe(() => heard.push('details'));
  for (const [name, value] of Object.entries({ location, ...inputs })) fixture.componentRef.setInput(name, value);
  fixture.detectChanges();
  const events = vi.spyOn(TestBed.inject(EventStateActions), 'genericEvent');
  return { ...screenOf(fixture), fixture, answers, map, heard, events };
}

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-12-21T09:30:00-05:00'), toFake: ['Date'] }); // 6:30 at the restaurant
  changeSettings({
    availabilityOnlineUnsupported: 'No digital orders.',
    availability3rdPartyDelivery: 'Order from our partners.',
  });
});
const day: [string, string] = ['06:00', '23:00'];
const CLOSED = 'Common.Labels.restaurant_closed';
test.each([
  { what: 'open', record: {}, calendars: { business: day }, button: 'Start_Order' },
  {
    what: 'open for cars alone',
    record: { supportsdrivethru: true },
    calendars: { business: ['10:00', '23:00'], drivethru: day },
    button: 'Start_Order',
  },
  {
    what: 'open in New York only',
    record: {},
    calendars: { business: ['09:00', '23:00'] },
    button: null,
    note: CLOSED,
  },
  {
    what: 'delivering only',
    record: { canpickup: false, candeliver: true },
    calendars: { business: day, delivery: day },
    button: null,
    note: CLOSED,
  },
  {
    what: 'without online orders',
    record: { supportsonlineordering: false },
    calendars: { business: day },
    button: null,
    note: 'No digital orders.',
  },
  {
    what: 'ordering elsewhere',
    record: { supportsonlineordering: false, gorvel: { redirect: 'https://partner.example/' } },
    calendars: { business: day },
    button: 'order_delivery',
    note: 'Order from our partners.',
  },
  {
    what: 'ordering elsewhere, at a kiosk',
    record: { gorvel: { redirect: 'https://partner.example/' } },
    isKiosk: true,
    calendars: { business: day },
    button: null,
    note: 'No digital orders.',
  },
] as {
  what: string;
  isKiosk?: boolean;
  record: object;
  calendars: Record<string, [string, string]>;
  button: string | null;
  note?: string;
}[])('a restaurant $what', ({ isKiosk, record, calendars, button, note }) => {
  changeSettings({ isKiosk });
  const { element, text } = draw(place(record, calendars));
  const main = element.querySelector('.btn')!;
  expect(main.matches(':disabled') ? null : main.textContent!.trim()).toBe(button && `Common.Labels.${button}`);
  expect(element.querySelector('.btn + p')?.textContent).toBe(note);
  expect(text()).toContain(
    `0.8 miles away ${calendars['business'].join() === day.join() ? '6:00 AM to 11:00 PM' : ''}`,
  );
});

test('the buttons emit their actions, and the map gets the selected restaurant', () => {
  const { control, heard, map, fixture } = draw(place({}, { business: day }));
  control(/^Start Order/).click();
  expect(heard.splice(0)).toEqual(['pickup']);
  control(/details/).click();
  expect(heard.splice(0)).toEqual(['details', 'selected']);
  expect(map.onSelectedLocationMarker).toHaveBeenCalledExactlyOnceWith(110);
  fixture.componentRef.setInput('selectedLocationId', 110);
  control(/9 Court St/).click();
  expect(heard).toEqual(['selected']);
  expect(map.onSelectedLocationMarker).toHaveBeenCalledOnce();
});

test('the heart changes at once, and back if the platform refuses', async () => {
  const { control, tap, answers, events } = draw(place(), { authentication: new User({}) });
  let refuse: () => void;
  answers.addFavoriteLocation.mockReturnValue(new Promise((_, reject) => (refuse = () => reject(new Error()))));
  await tap(/^Add/);
  expect(control(/^Remove/)).toBeTruthy();
  expect(events.mock.calls).toEqual([[expect.objectContaining({ event_name: 'location_favorite' })]]);
  refuse!();
  await vi.waitFor(() => control(/^Add/));
});

test.each([
  { answer: false, refused: false, name: /^Remove/, sent: 0 },
  { answer: true, refused: false, name: /^Add/, sent: 1 },
  { answer: true, refused: true, name: /^Remove/, sent: 1 },
])(
  'a favourite is removed only if that is confirmed: $answer, refused: $refused',
  async ({ answer, refused, name, sent }) => {
    const { control, answers, settle } = draw(place(), { authentication: new User({}), saved: true });
    answers.deleteFavoriteLocation.mockImplementation(async () => {
      if (refused) throw new Error();
    });
    control(/^Remove/).click();
    const question: AlertModalConfig = answers.openAlertModal.mock.lastCall![0];
    question.callback!(answer);
    await settle();
    await vi.waitFor(() => control(name));
    expect(answers.deleteFavoriteLocation).toHaveBeenCalledTimes(sent);
  },
);

test('the other layouts: a page of the directory, and a choice in a dialog', () => {
  const location = place({ availabilitymessage: 'Closed for repairs.', supportsonlineordering: false });
  const { fixture, heard, control, text } = draw(location, { layout: 'locationPageLayout', showDistance: false });
  expect(text()).toMatch(/^Capitol Square .*Closed for repairs\.$/);
  expect(text()).not.toContain('miles');
  fixture.componentRef.setInput('layout', 'finder-select');
  fixture.detectChanges();
  control(/^Select/).click();
  expect(heard).toEqual(['details']);
});
