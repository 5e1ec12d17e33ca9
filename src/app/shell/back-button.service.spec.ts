import { Location } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { facadeWith } from '../../core/facade/facade-fixture';
import { AlertModalConfig } from '../../core/models/alert-modal-config.model';
import { ModalController } from '../../core/shell/modal-controller.adapter';
import { BackButton } from './back-button.service';

test.each([
  { on: 'a page', url: '/order/recent', steps: 1 },
  { on: 'the first page', url: '/', steps: 0 },
  { on: 'a page below a dialog', url: '/order/recent', modal: {}, steps: 0 },
  { on: 'a page below an alert', url: '/order/recent', alert: 'Update now', steps: 0 },
])('on $on the back button goes $steps back', async ({ url, modal, alert, steps }) => {
  let press!: () => Promise<void>;
  const subscribeWithPriority = (_: number, handler: typeof press) => {
    press = handler;
    return { unsubscribe: () => undefined };
  };
  const back = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: Platform, useValue: { backButton: { subscribeWithPriority } } },
      { provide: Router, useValue: { url } },
      { provide: Location, useValue: { back } },
      { provide: ModalController, useValue: { getTop: async () => modal } },
    ],
  });
  const { actions } = facadeWith();
  TestBed.inject(BackButton).start();
  if (alert) actions.openAlertModal(new AlertModalConfig({ title: alert }));
  await press();
  expect(back).toHaveBeenCalledTimes(steps);
});
