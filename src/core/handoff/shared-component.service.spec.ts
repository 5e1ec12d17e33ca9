import { TestBed } from '@angular/core/testing';
import type { ModalOptions } from '@ionic/angular';
import { ModalController } from '../shell/modal-controller.adapter';
import { CoreModeSelectionComponent } from './core-mode-selection.component';
import { SharedComponentService } from './shared-component.service';

function setUp(data: unknown) {
  const opened: ModalOptions[] = [];
  const modal = { present: async () => undefined, onDidDismiss: async () => ({ data }) };
  const create = async (options: ModalOptions) => opened.push(options) && modal;
  TestBed.configureTestingModule({ providers: [{ provide: ModalController, useValue: { create } }] });
  return { opened, shared: TestBed.inject(SharedComponentService) };
}

test('opens at the time, in the core’s own screen unless another is given', async () => {
  const { opened, shared } = setUp(true);
  class Screen {}
  expect(await shared.showTimeModeSelection()).toBe(true);
  await shared.showTimeModeSelection('handoff', true, 'Too late.', Screen as never, { default: { cssClass: 'mine' } });
  expect(opened).toMatchObject([
    {
      component: CoreModeSelectionComponent,
      componentProps: { currentMode: 'time', beginOrderFlow: false, errMessage: null },
    },
    {
      component: Screen,
      componentProps: { currentMode: 'handoff', beginOrderFlow: true, errMessage: 'Too late.' },
      cssClass: 'mine',
    },
  ]);
});

test.each([[false], [undefined]])('fails with null when the modal answers %s', async (answer) => {
  await expect(setUp(answer).shared.showTimeModeSelection()).rejects.toBeNull();
});
