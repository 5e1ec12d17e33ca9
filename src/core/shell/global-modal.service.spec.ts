/*
 * Drives the queue with fake modals, fake alerts and a fake clock, and compares the order in which
 * they open. The text of each opened one goes into `seen`. A modal stays open until `close`
 * resolves its promise, and an alert until the test emits `false` on `openAlert`. Time must be
 * advanced by hand, because the queue waits with `debounceTime` and `pause`.
 */
import { TestBed } from '@angular/core/testing';
import type { ModalOptions } from '@ionic/angular';
import { BehaviorSubject } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AlertModalConfig } from '../models/alert-modal-config.model';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { LocalAppStateSelectors } from '../state/local-app-state-selectors.service';
import { GlobalModalService } from './global-modal.service';
import { ModalController } from './modal-controller.adapter';
import { ModalResult } from './modal-queue-item.model';

class Card {}
class Broken {}

/** Records in `seen` what opens. `close` closes a modal by its text. */
function setUp() {
  vi.useFakeTimers();
  const seen: string[] = [];
  const open = new Map<string, (result: ModalResult) => void>();
  const openAlert = new BehaviorSubject(false);
  const navFlyoutOpen = new BehaviorSubject(false);
  /** A dialog that the guest has opened. */
  const own = { close: () => {}, top: undefined as object | undefined };
  const openOwn = () => {
    // `top` is cleared before `closed` resolves. Otherwise the queue, which asks `getTop` again
    // after `onDidDismiss`, would find the same dialog.
    const closed = new Promise<void>((resolve) => (own.close = resolve)).then(() => (own.top = undefined));
    own.top = { onDidDismiss: () => closed };
  };
  const modals = {
    create: async ({ component, componentProps, htmlAttributes }: ModalOptions) => {
      if (component === Broken) throw new Error('No such screen');
      const { text } = componentProps as { text: string };
      delete htmlAttributes?.['aria-label']; // Ionic does the same
      const closed = new Promise<ModalResult>((resolve) => open.set(text, resolve));
      return Object.assign(new Image(), { present: async () => void seen.push(text), onDidDismiss: () => closed });
    },
    dismiss: () => Promise.reject('overlay does not exist'),
    getTop: async () => own.top,
  };
  const openAlertModalWith = (title: string) => {
    seen.push(title);
    openAlert.next(true);
  };
  const openAlertModal = ({ title }: AlertModalConfig) => openAlertModalWith(title!);
  TestBed.configureTestingModule({
    providers: [
      { provide: ModalController, useValue: modals },
      { provide: AppStateActions, useValue: { openAlertModal, openAlertModalWith } },
      { provide: AppStateSelectors, useValue: { openAlert } },
      { provide: LocalAppStateSelectors, useValue: { navFlyoutOpen } },
    ],
  });
  // 10 ms let the promises and the zero delays run, but are too short for the 2 seconds of a
  // delayed item.
  const close = (text: string, result: ModalResult = {}) => {
    open.get(text)!(result);
    return vi.advanceTimersByTimeAsync(10);
  };
  return { queue: TestBed.inject(GlobalModalService), seen, close, openAlert, navFlyoutOpen, openOwn, own };
}

/**
 * Builds new objects at each call, so a repeated card is found in the queue only by its content.
 */
const card = (text: string) => ({
  modalOptions: { component: Card, componentProps: { text }, htmlAttributes: { 'aria-label': 'Your account' } },
});

test('opens one after the other, each once, even after a failure', async () => {
  const { queue, seen, close, openAlert } = setUp();
  const callbackOnClose = ({ data }: ModalResult) => {
    seen.push(`first closed: ${data}`);
    return Promise.reject(new Error('The owner failed'));
  };
  void queue.addModal({ ...card('first'), callbackOnClose });
  void queue.addModal({ modalOptions: { component: Broken } });
  void queue.addModal({ alert: new AlertModalConfig({ title: 'an alert' }) });
  void queue.addModal({ ...card('late'), delayInSeconds: 2 });
  void queue.addModal(card('last'));
  void queue.addModal(card('last'));

  // The delay of "late" starts when its turn comes, so these 5 seconds must not use it up while
  // "first" is open.
  await vi.advanceTimersByTimeAsync(5000);
  expect(seen).toEqual(['first']);
  // The rejected callback and then the broken modal fail, and the queue still goes on to the
  // alert.
  await close('first', { data: 'yes' });
  expect(seen).toEqual(['first', 'first closed: yes', 'an alert']);

  openAlert.next(false);
  // Stops 10 ms before the 2 seconds of "late" are over. The next 20 ms pass them.
  await vi.advanceTimersByTimeAsync(1990);
  expect(seen).toHaveLength(3);
  await vi.advanceTimersByTimeAsync(20);
  expect(seen.slice(3)).toEqual(['late']);
  await close('late');
  // An open item is still in the queue, so this repetition is ignored too. That works only if
  // opening has left the `aria-label` of the queued item in place.
  void queue.addModal(card('last'));
  await close('last');
  expect(seen.slice(4)).toEqual(['last']);
  expect(queue.modalQueue).toEqual([]);
});

test('an alert waits for the open one, and for another that its callback opens', async () => {
  const { queue, seen, openAlert } = setUp();
  openAlert.next(true);
  void queue.addModal({ alertModalOptions: ['queued'] });
  await vi.advanceTimersByTimeAsync(100);
  openAlert.next(false);
  // Both values arrive before the zero delay ends, so the queue sees only the last one, `true`.
  openAlert.next(true);
  await vi.advanceTimersByTimeAsync(100);
  expect(seen).toEqual([]);
  openAlert.next(false);
  await vi.advanceTimersByTimeAsync(100);
  expect(seen).toEqual(['queued']);
});

test('a modal waits until the guest has closed menu and dialogs, and opens only if it is still wanted', async () => {
  const { queue, seen, navFlyoutOpen, openOwn, own } = setUp();
  const settle = () => vi.advanceTimersByTimeAsync(100);
  const callbackOnClose = () => seen.push('not wanted');
  openOwn();
  // `isDue` is asked after the wait. An item that isn't due doesn't open, but its callback still
  // runs, with an empty result.
  void queue.addModal({ ...card('outdated'), waitsForDialogs: true, isDue: () => false, callbackOnClose });
  void queue.addModal({ ...card('wanted'), waitsForDialogs: true, isDue: () => true });
  await settle();
  // The menu opens before the dialog closes, so the wait must go on for the menu.
  navFlyoutOpen.next(true);
  own.close();
  await settle();
  expect(seen).toEqual([]);
  navFlyoutOpen.next(false);
  await settle();
  expect(seen).toEqual(['not wanted', 'wanted']);
});

test('a modal that belongs to the open dialog opens above, although another one waits', async () => {
  const { queue, seen, openOwn } = setUp();
  openOwn();
  void queue.addModal({ ...card('waiting'), waitsForDialogs: true });
  await vi.advanceTimersByTimeAsync(100);
  // The first item waits for the guest's dialog, so this one bypasses the queue. In the queue, it
  // would stay behind an item that needs the dialog closed.
  void queue.addModal(card('part'));
  await vi.advanceTimersByTimeAsync(100);
  expect(seen).toEqual(['part']);
});

test('rejects if nothing is open, and keeps the queue', async () => {
  const { queue } = setUp();
  void queue.addModal(card('first'));
  const callback = vi.fn();
  // `dismissModal` closes first and runs the callback afterwards, so a rejection skips the
  // callback. It doesn't touch the queue itself.
  await expect(queue.dismissModal(callback)).rejects.toBe('overlay does not exist');
  expect(callback).not.toHaveBeenCalled();
  expect(queue.modalQueue).toHaveLength(1);
});
