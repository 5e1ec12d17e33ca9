import { ApplicationRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { facadeWith, member } from '../../../core/facade/facade-fixture';
import { DefaultTranslations } from '../../../core/i18n/default-translations';
import { StoreReview } from '../../../core/native/store-review.adapter';
import { NativeShellService } from '../../../core/shell/native-shell.service';
import { AppReview } from '../../../core/shell/review/app-review.service';
import { screenOf } from '../../../core/util/screen-fixture';
import { CustomNativeShellService } from '../custom-native-shell.service';

/** Opens the dialog on this phone. `happened` lists the results. */
async function openOn(phone: 'ios' | 'android') {
  const happened: string[] = [];
  const shell = {
    openStore: () => happened.push('store page'),
    launchBrowser: (address: string) => happened.push(address.replace(/.*\?site=/, '')),
  };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: Platform, useValue: { is: (name: string) => name === phone } },
      { provide: NativeShellService, useValue: shell },
      { provide: CustomNativeShellService, useValue: shell },
      { provide: StoreReview, useValue: { request: async () => happened.push('prompt') } },
    ],
  });
  const gorvelRequest = ({ body }: { body: unknown }) => happened.push(JSON.stringify(body));
  const { dispatch, now } = facadeWith({ gorvelRequest }, { isMobileApp: true });
  const translate = TestBed.inject(TranslateService);
  translate.setTranslation('en', DefaultTranslations);
  translate.use('en');
  dispatch('AUTHENTICATE', member({ firstName: 'Ann' }));
  const closed = TestBed.inject(AppReview).createReviewModal(
    async () => (await import('./app-review-modal.component')).AppReviewModalComponent,
  );
  const dialog = () => document.querySelector<HTMLIonModalElement>('ion-modal');
  await vi.waitFor(() => expect(dialog()?.classList).toContain('show-modal'));
  const screen = screenOf(TestBed.inject(ApplicationRef) as never, dialog()!);
  return { ...screen, happened, closed, dialog, isRecorded: () => !!now().mobileAppSettings?.lastAppReview };
}

test('on an iPhone, a member who has selected nothing gets the prompt', async () => {
  const { tap, text, happened, closed, isRecorded } = await openOn('ios');
  expect(text('h1')).toBe('Hi Ann!');
  await tap('Next');
  expect(happened).toEqual(['prompt']);
  expect(isRecorded()).toBe(true);
  await tap('Done');
  await closed;
  expect(happened).toEqual(['prompt']);
});

test('on Android, opens the app store after a confirmation, and records that', async () => {
  const { tap, happened, closed, dialog, isRecorded } = await openOn('android');
  await tap('Loved it!');
  await tap('Next');
  expect([happened, isRecorded()]).toEqual([[], false]);
  await tap('Yes');
  expect([happened, isRecorded()]).toEqual([['store page'], true]);
  await dialog()!.dismiss(undefined, 'backdrop');
  await closed;
  expect(happened).toEqual(['store page']);
});

test.each([
  ['TELL US', ['feedback/USA?AspxAutoDetectCookieSupport=1', '{"outcome":"bad"}']],
  ['Not now', []],
])('an unhappy member taps "%s"', async (button, expected) => {
  const { tap, happened, closed } = await openOn('ios');
  await tap('Not the best');
  await tap('Next');
  await tap(button);
  await closed;
  expect(happened.sort()).toEqual(expected.sort());
});
