import { TestBed } from '@angular/core/testing';
import { facadeWith } from '../../core/facade/facade-fixture';
import { AlertModalConfig } from '../../core/models/alert-modal-config.model';
import { AlertService } from '../../core/shell/alert.service';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { Environment } from '../settings/environment';
import { AlertWatcher } from './alert-watcher.service';

function start({ load = async () => class {} as unknown } = {}) {
  const shown: string[] = [];
  const show = (kind: string) => async (alert: AlertModalConfig) => shown.push(`${kind} ${alert.title}`);
  TestBed.configureTestingModule({
    providers: [
      { provide: AlertService, useValue: { load, constructIonModal: show('dialog') } },
      { provide: NativeShellService, useValue: { constructIonAlert: show('native') } },
    ],
  });
  const { actions, now } = facadeWith();
  TestBed.inject(AlertWatcher).start();
  /** Requests an alert and returns what was shown. */
  const ask = async (title: string, more: Partial<AlertModalConfig> = {}) => {
    shown.length = 0;
    actions.openAlertModal(new AlertModalConfig({ title, ...more }));
    await new Promise((resolve) => setTimeout(resolve));
    return shown.join();
  };
  return { ask, actions, now };
}

test.each([
  { target: 'web', alert: {}, shown: 'dialog Hi' },
  { target: 'web', alert: { forceIonAlert: true }, shown: 'native Hi' },
  { target: 'phone', alert: {}, shown: 'native Hi' },
  { target: 'phone', alert: { ionAlert: false }, shown: 'dialog Hi' },
  { target: 'kiosk', alert: {}, shown: 'native Hi' },
])('$alert shows on the $target as "$shown"', async ({ target, alert, shown }) => {
  Object.assign(Environment, { isMobileApp: target === 'phone', isKiosk: target === 'kiosk' });
  expect(await start().ask('Hi', alert)).toBe(shown);
});

test('shows one alert at a time; a skipped one calls its callback and doesn’t block the next', async () => {
  const { ask, actions, now } = start();
  const [callback, skipped] = [vi.fn(), vi.fn()];
  const welcome = { name: 'welcome', once: true };
  expect(await ask('Welcome', { ...welcome, callback })).toBe('dialog Welcome');
  expect(await ask('Too early', { callback: skipped })).toBe('');
  actions.closeAlertModal();
  expect(await ask('Welcome', { ...welcome, callback: skipped })).toBe('');
  expect(skipped.mock.calls).toEqual([[false], [false]]);
  expect(callback).not.toHaveBeenCalled();
  expect(now().openAlert).toBe(false);
  expect(await ask('Next')).toBe('dialog Next');
});

test('shows a native alert if the dialog can’t be loaded', async () => {
  const { ask } = start({ load: () => Promise.reject(new TypeError('Failed to fetch')) });
  expect(await ask('Hi')).toBe('native Hi');
});
