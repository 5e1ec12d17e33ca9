import { TestBed } from '@angular/core/testing';
import { provideStore } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { Restaurant } from '../../core/models/restaurant.model';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { rootReducers } from '../../core/state/root.reducers';
import { minute } from '../../core/util/date';
import { screenOf } from '../../core/util/screen-fixture';
import { CustomLocationDetailDrawerComponent } from './custom-location-detail-drawer.component';

/** Opens the drawer at 7:30 local time: curbside opens later, the drive-thru is closed today. */
async function draw(record: object = {}) {
  vi.useFakeTimers({ now: new Date('2026-12-21T15:30:00Z'), toFake: ['Date'] });
  const calendar = (type: string, weekday: string, day: string, from: string) => ({
    type,
    ranges: [{ weekday, start: `${day} ${from}`, end: `${day} 23:00` }],
  });
  const place = {
    ...{ id: 1, name: 'Capitol Square', utcoffset: -8, isavailable: true, supportsonlineordering: true },
    ...{ canpickup: true, supportscurbside: true, supportsdrivethru: true, supportsdispatch: true },
    calendars: {
      calendar: [
        calendar('business', 'Mon', '20261221', '06:00'),
        calendar('curbsidepickup', 'Mon', '20261221', '11:00'),
        calendar('drivethru', 'Tue', '20261222', '06:00'),
        calendar('dispatch', 'Mon', '20261221', '07:00'),
      ],
    },
  };
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootReducers),
      provideTranslateService(),
      { provide: AppStateActions, useValue: {} },
      { provide: NativeShellService, useValue: {} },
    ],
  });
  const fixture = TestBed.createComponent(CustomLocationDetailDrawerComponent);
  const heard: string[] = [];
  const { orderNow, onHandoffChange, useThisLocation } = fixture.componentInstance;
  orderNow.subscribe((mode) => heard.push(`order ${mode}`));
  onHandoffChange.subscribe(() => heard.push('delivery'));
  useThisLocation.subscribe((restaurant) => heard.push(`use ${restaurant}`));
  const screen = screenOf(fixture);
  const show = (changes: object) => {
    fixture.componentRef.setInput('location', new Restaurant({ ...place, ...changes }));
    return screen.settle();
  };
  await show(record);
  return { ...screen, heard, show };
}

test.each([
  { tab: /takeout/, monday: '6:00 AM to 11:00 PM', button: 'Start Order', heard: ['order pickup'] },
  { tab: /curbside/, monday: '11:00 AM to 11:00 PM', button: 'Schedule Order', heard: ['order curbside'] },
  { tab: /drive_thru/, monday: 'Closed', button: 'Unavailable', heard: [] },
  { tab: /delivery/, monday: '7:00 AM to 11:00 PM', button: 'Go To Delivery', heard: ['delivery', 'use undefined'] },
])('$tab shows its hours and the possible action', async ({ tab, monday, button, heard }) => {
  const drawer = await draw();
  await drawer.tap(tab);
  expect(drawer.text('dl > :nth-child(2) dd')).toBe(monday);
  await drawer.tap(button);
  expect(drawer.heard).toEqual(heard);
});

test('selects the first hours of each restaurant, and keeps the chosen ones', async () => {
  const drawer = await draw();
  await drawer.tap('Order.handoff_options.drive_thru');
  minute.update((number) => number + 1);
  await drawer.settle();
  expect(drawer.control('Order.handoff_options.drive_thru').ariaPressed).toBe('true');
  await drawer.show({ id: 2, canpickup: false });
  await drawer.tap('Schedule Order');
  expect(drawer.heard).toEqual(['order curbside']);
});

test('without online orders, links to another site or is disabled', async () => {
  const elsewhere = await draw({ supportsonlineordering: false, gorvel: { redirect: 'https://partner.example/' } });
  expect(elsewhere.control('Order Delivery').getAttribute('href')).toBe('https://partner.example/');
  TestBed.resetTestingModule();
  const nowhere = await draw({ supportsonlineordering: false, availabilitymessage: 'Closed for repairs.' });
  expect(nowhere.control<HTMLButtonElement>('Unavailable').disabled).toBe(true);
  expect(nowhere.text('footer p')).toBe('Closed for repairs.');
});
