import { TestBed } from '@angular/core/testing';
import { provideStore } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { Restaurant } from '../../core/models/restaurant.model';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { rootReducers } from '../../core/state/root.reducers';
import { CustomLocationDetailDrawerComponent } from './custom-location-detail-drawer.component';

/** At 7:30 on its own clock: curbside begins later, the drive-thru is closed today. */
function draw(record: object = {}) {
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
  const element: HTMLElement = fixture.nativeElement;
  const show = (changes: object) => {
    fixture.componentRef.setInput('location', new Restaurant({ ...place, ...changes }));
    fixture.detectChanges();
  };
  show(record);
  const open = (tab: string) => {
    [...element.querySelectorAll<HTMLElement>('.tabs button')]
      .find((button) => button.textContent!.includes(tab))!
      .click();
    fixture.detectChanges();
  };
  return { element, heard, open, show, button: () => element.querySelector<HTMLButtonElement>('footer .btn')! };
}

test.each([
  { tab: 'takeout', monday: '6:00 AM to 11:00 PM', text: 'Start Order', heard: ['order pickup'] },
  { tab: 'curbside', monday: '11:00 AM to 11:00 PM', text: 'Schedule Order', heard: ['order curbside'] },
  { tab: 'DriveThru', monday: 'Closed', text: 'Unavailable', heard: [] },
  { tab: 'delivery', monday: '7:00 AM to 11:00 PM', text: 'Go To Delivery', heard: ['delivery', 'use undefined'] },
])('$tab shows its hours and what can be done now', ({ tab, monday, text, heard }) => {
  const drawer = draw();
  drawer.open(tab);
  expect(drawer.element.querySelectorAll('dd')[1].textContent).toBe(monday);
  expect(drawer.button().textContent!.trim()).toBe(text);
  drawer.button().click();
  expect(drawer.heard).toEqual(heard);
});

test('each restaurant opens with the first of its own hours', () => {
  const drawer = draw();
  drawer.open('DriveThru');
  drawer.show({ id: 2, canpickup: false });
  drawer.button().click();
  expect(drawer.heard).toEqual(['order curbside']);
});

test('without online orders the way leads elsewhere, or nowhere', () => {
  const elsewhere = draw({ supportsonlineordering: false, gorvel: { redirect: 'https://partner.example/' } });
  expect(elsewhere.button().getAttribute('href')).toBe('https://partner.example/');
  TestBed.resetTestingModule();
  const nowhere = draw({ supportsonlineordering: false, availabilitymessage: 'Closed for repairs.' });
  expect(nowhere.button().disabled).toBe(true);
  expect(nowhere.element.querySelector('footer p')!.textContent).toBe('Closed for repairs.');
});
