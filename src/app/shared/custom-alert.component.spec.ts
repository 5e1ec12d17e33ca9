import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { AlertModalConfig } from '../../core/models/alert-modal-config.model';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { CustomAlertComponent } from './custom-alert.component';

test('focuses the first button, unless the guest has already reached another one', () => {
  const content = new AlertModalConfig({
    title: 'Remove?',
    button: 'Remove',
    closeButton: 'Keep',
    hasCloseButton: true,
  });
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      { provide: AppStateActions, useValue: {} },
      { provide: AppStateSelectors, useValue: { now: () => ({ alertContent: content }) } },
    ],
  });
  const { nativeElement, componentInstance, changeDetectorRef } = TestBed.createComponent(CustomAlertComponent);
  document.body.append(nativeElement);
  changeDetectorRef.detectChanges();
  const buttons = (nativeElement as HTMLElement).querySelectorAll('button');
  componentInstance.ionViewDidEnter();
  expect(document.activeElement).toBe(buttons[0]);
  buttons[2].focus();
  componentInstance.ionViewDidEnter();
  expect(document.activeElement).toBe(buttons[2]);
});
