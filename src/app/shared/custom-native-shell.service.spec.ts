import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { InAppBrowser } from '../../core/native/in-app-browser.adapter';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { Environment } from '../settings/environment';
import { CustomNativeShellService } from './custom-native-shell.service';

const callback = Environment.cognitoCallbackRedirectUri!;

test('a sign-in in the browser above the app returns to the app only from the callback URL', () => {
  const loadStart = new Subject<string>();
  const close = vi.fn();
  const navigateByUrl = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AppStateActions, useValue: {} },
      { provide: AppStateSelectors, useValue: {} },
      { provide: Platform, useValue: { is: (name: string) => name === 'hybrid' } },
      { provide: InAppBrowser, useValue: { open: () => ({ loadStart, close }) } },
      { provide: Router, useValue: { navigateByUrl } },
    ],
  });
  TestBed.inject(CustomNativeShellService).launchBrowser('https://login.example.com', true);

  loadStart.next(`https://login.example.com/?redirect_uri=${callback}`);
  loadStart.next(`https://evil.example.com/oauth/callback?code=1`);
  loadStart.next(`${callback}.evil?code=1`);
  loadStart.next('about:blank');
  expect(navigateByUrl).not.toHaveBeenCalled();

  loadStart.next(`${callback}?code=abc&state=1#top`);
  loadStart.next(`${callback}?code=again`);
  expect(navigateByUrl).toHaveBeenCalledExactlyOnceWith('/oauth/callback?code=abc&state=1#top');
  expect(close).toHaveBeenCalledOnce();
});
