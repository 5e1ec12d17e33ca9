import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { facadeWith } from '../../../core/facade/facade-fixture';
import { DefaultTranslations } from '../../../core/i18n/default-translations';
import { AppLifecycle } from '../../../core/native/app-lifecycle.adapter';
import { LocationPermission } from '../../../core/native/location-permission.adapter';
import { SystemSettings } from '../../../core/native/system-settings.adapter';
import { screenOf } from '../../../core/util/screen-fixture';
import { changeSettings } from '../../settings/environment';
import { CustomCurbsideNotificationsComponent } from './custom-curbside-notifications.component';

async function show(state: string, device: 'hybrid' | 'mobileweb' | 'desktop') {
  const phone = { state };
  const resume = new Subject<void>();
  const changes = new Subject<void>();
  const open = vi.fn(async () => true);
  const request = async () => (phone.state = 'granted');
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AppLifecycle, useValue: { pause: new Subject(), resume } },
      { provide: LocationPermission, useValue: { state: async () => phone.state, request, changes } },
      { provide: SystemSettings, useValue: { open } },
      { provide: Platform, useValue: { is: (name: string) => name === device } },
    ],
  });
  changeSettings({ isMobileApp: device === 'hybrid' });
  const facade = facadeWith();
  TestBed.inject(TranslateService).setTranslation('en', DefaultTranslations);
  TestBed.inject(TranslateService).use('en');
  const screen = screenOf(TestBed.createComponent(CustomCurbsideNotificationsComponent));
  await screen.settle();
  return { ...facade, ...screen, phone, resume, changes, open };
}

test('a guest who has refused opens the settings, and returns with a shared location', async () => {
  const { tap, text, control, settle, phone, resume, open } = await show('denied', 'hybrid');
  await tap('Share Precise Location');
  expect(open).toHaveBeenCalledWith('app');
  phone.state = 'granted';
  resume.next();
  await vi.waitFor(async () => {
    await settle();
    expect(text()).toBe('Location Shared');
  });
  expect(control<HTMLButtonElement>('Location Shared').disabled).toBe(true);
});

test('a browser asks for the permission, and an alert says if it is blocked', async () => {
  const asked = await show('prompt', 'mobileweb');
  await asked.tap('Share Precise Location');
  await asked.settle();
  expect(asked.text()).toBe('Location Shared');

  // The guest blocks the location in the browser's settings.
  asked.phone.state = 'denied';
  asked.changes.next();
  await vi.waitFor(async () => {
    await asked.settle();
    expect(asked.text()).toBe('Share Precise Location');
  });

  TestBed.resetTestingModule();
  const blocked = await show('denied', 'mobileweb');
  await blocked.tap('Share Precise Location');
  expect(blocked.alerts()[0].title).toBe('Your Location Is Blocked');

  TestBed.resetTestingModule();
  expect((await show('prompt', 'desktop')).text()).toBe('');
});
