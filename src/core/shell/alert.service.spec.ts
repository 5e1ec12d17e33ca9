/*
 * Opens alert dialogs through `AlertService` and checks what each way of closing them reports. The
 * faked actions and the alert's callback write to one list, `told`, so its order shows what ran
 * first. A test waits for `shown()` before it acts on the dialog, and for `closed` before it
 * checks the list.
 */
import { TestBed } from '@angular/core/testing';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AlertModalConfig } from '../models/alert-modal-config.model';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { AlertService } from './alert.service';
import { closeDialogs } from './modal-closer';

const dialog = () => document.querySelector<HTMLIonModalElement>('ion-modal#alertModal')!;
const press = (text: string) =>
  [...dialog().querySelectorAll('button')].find((button) => button.textContent?.trim() === text)!.click();

function open(config: Partial<AlertModalConfig> = {}) {
  const told: unknown[] = [];
  const actions = Object.fromEntries(
    ['confirmAlert', 'discardAlert', 'closeAlertModal', 'setFavoriteName'].map((name) => [
      name,
      (...values: unknown[]) => told.push([name, ...values].join(' ')),
    ]),
  );
  // The state holds a different alert, so finding "Remove?" in the dialog proves that it shows the
  // alert it was given.
  const selectors = { now: () => ({ alertContent: new AlertModalConfig({ title: 'Asked for meanwhile' }) }) };
  TestBed.configureTestingModule({
    providers: [
      { provide: AppStateActions, useValue: actions },
      { provide: AppStateSelectors, useValue: selectors },
    ],
  });
  // Also records whether the dialog is still in the document, which shows that the callback runs
  // only after closing.
  const callback = (answer: boolean) => told.push(answer, dialog() ? 'still open' : 'closed');
  const buttons = { button: 'Remove', closeButton: 'Keep', hasCloseButton: true };
  const alert = new AlertModalConfig({ title: 'Remove?', description: ['Really?'], ...buttons, callback, ...config });
  return { told, closed: TestBed.inject(AlertService).constructIonModal(alert) };
}

const shown = () => vi.waitFor(() => expect(dialog()?.classList).toContain('show-modal'));

// The backdrop's role is neither "confirm" nor "cancel", so that row expects only
// `closeAlertModal` before the answer `false`.
test.each([
  ['main button', () => press('Remove'), ['confirmAlert', 'closeAlertModal', true]],
  ['second button', () => press('Keep'), ['discardAlert', 'closeAlertModal', false]],
  ['backdrop', () => dialog().dismiss(undefined, 'backdrop'), ['closeAlertModal', false]],
  [
    'back button',
    () => window.dispatchEvent(new PopStateEvent('popstate')),
    ['discardAlert', 'closeAlertModal', false],
  ],
  ['link to another page', closeDialogs, ['discardAlert', 'closeAlertModal', false]],
])('the %s calls the callback once, after the dialog has closed', async (_, act, expected) => {
  const { told, closed } = open();
  await shown();
  expect(dialog().textContent).toContain('Remove?');
  act();
  await closed;
  // Compares the whole list, so a second call of the callback would fail, too.
  expect(told).toEqual([...expected, 'closed']);
});

test('shows plain text without interpreting markup', async () => {
  const { closed } = open({ description: ['No <b>Ann</b>.'], isPlainText: true });
  await shown();
  expect(dialog().textContent).toContain('No <b>Ann</b>.');
  press('Keep');
  await closed;
});
