/*
 * Checks which component is opened as the dialog, which properties it receives and how the guest's
 * answer settles the promise. The modal controller is replaced by one that records the options of
 * each dialog and reports it as closed at once, with data that the test has fixed.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { ModalOptions as IonicModalOptions } from '@ionic/angular';
import { AppStateActions } from '../facade/app-state-actions.service';
import { BRAND_SCREENS, BrandScreens } from '../shell/brand-screens';
import { ModalController } from '../shell/modal-controller.adapter';
import { CoreModeSelectionComponent } from './core-mode-selection.component';
import { SharedComponentService } from './shared-component.service';

@Component({ selector: 'app-brand-screen', template: '' })
class BrandScreen {}
@Component({ selector: 'app-own-screen', template: '' })
class OwnScreen {}

/**
 * `data` is what the dialog hands back on closing. Without `screens` there is no `orderTime`, so
 * the service falls back to its own dialog.
 */
function setUp(data: unknown, screens: BrandScreens = {}) {
  const opened: IonicModalOptions[] = [];
  const modal = { present: async () => undefined, onDidDismiss: async () => ({ data }) };
  // `push` returns the new length, which is at least 1, so `&&` goes on to return `modal`.
  const create = async (options: IonicModalOptions) => opened.push(options) && modal;
  TestBed.configureTestingModule({
    providers: [
      { provide: AppStateActions, useValue: {} },
      { provide: BRAND_SCREENS, useValue: screens },
      { provide: ModalController, useValue: { create } },
    ],
  });
  return { opened, shared: TestBed.inject(SharedComponentService) };
}

test('opens the brand’s dialog at the time, or another component if the caller passes one', async () => {
  const { opened, shared } = setUp(true, { orderTime: async () => BrandScreen });
  expect(await shared.showTimeModeSelection()).toBe(true);
  const overrides = { default: { cssClass: 'mine' } };
  // A component passed by the caller wins even though the brand has a dialog of its own.
  await shared.showTimeModeSelection('handoff', true, 'Too late.', OwnScreen as never, overrides);
  expect(opened).toMatchObject([
    {
      component: BrandScreen,
      componentProps: { currentMode: 'time', beginOrderFlow: false, errMessage: null },
    },
    {
      component: OwnScreen,
      componentProps: { currentMode: 'handoff', beginOrderFlow: true, errMessage: 'Too late.' },
      cssClass: 'mine',
    },
  ]);
});

test('a brand without a dialog uses that of the core', async () => {
  const { opened, shared } = setUp(true);
  await shared.showTimeModeSelection();
  expect(opened).toMatchObject([{ component: CoreModeSelectionComponent }]);
});

// `undefined` stands for a dialog that closes without an answer. `toBeNull` matters because
// callers receive a bare `null`, not an error.
test.each([[false], [undefined]])('rejects with `null` if the dialog closes with %s', async (answer) => {
  await expect(setUp(answer).shared.showTimeModeSelection()).rejects.toBeNull();
});
