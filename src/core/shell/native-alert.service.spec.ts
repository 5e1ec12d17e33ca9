import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AlertModalConfig } from '../models/alert-modal-config.model';
import { NativeAlerts } from '../native/native-alerts.adapter';
import { NativeAlertService } from './native-alert.service';

/** `create` replaces the phone's alerts. */
function setUp(create: () => Promise<unknown>) {
  const actions = { confirmAlert: vi.fn(), closeAlertModal: vi.fn() };
  const phone = { create: vi.fn(create) };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AppStateActions, useValue: actions },
      { provide: NativeAlerts, useValue: phone },
    ],
  });
  return { alerts: TestBed.inject(NativeAlertService), actions, phone };
}

test.each([
  ['confirm', false, true],
  ['cancel', false, false],
  ['backdrop', false, false],
  ['confirm', true, false],
  ['cancel', true, true],
  ['backdrop', true, false],
])('an alert closed by "%s" (buttons swapped: %s) answers %s', async (role, cancelTriggersCallback, expected) => {
  const closed = Object.assign(new Image(), { present: async () => undefined, onDidDismiss: async () => ({ role }) });
  const { alerts, actions, phone } = setUp(async () => closed);
  const callback = vi.fn();
  await alerts.open(new AlertModalConfig({ description: ['One', 'Two'], callback, cancelTriggersCallback }));
  expect(phone.create).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ message: 'One' }));
  expect(callback).toHaveBeenCalledExactlyOnceWith(expected);
  expect(actions.confirmAlert).toHaveBeenCalledTimes(expected ? 1 : 0);
  expect(actions.closeAlertModal).toHaveBeenCalledOnce();
});

test('shows the browser’s alert if the code is missing, and closes it even if the callback throws', async () => {
  const { alerts, actions } = setUp(async () => Promise.reject(new Error('No alerts here')));
  const told = vi.spyOn(window, 'alert').mockReturnValue();
  const callback = vi.fn(() => {
    throw new Error('The owner is gone');
  });
  expect(await alerts.open(new AlertModalConfig({ description: ['Offline'], callback }))).toBeNull();
  expect(told).toHaveBeenCalledExactlyOnceWith('Offline');
  expect(callback).toHaveBeenCalledExactlyOnceWith(false);
  expect(actions.closeAlertModal).toHaveBeenCalledOnce();
});
