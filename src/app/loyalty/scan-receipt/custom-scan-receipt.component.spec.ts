/*
 * Tests the page that claims receipts and promotion codes, with fakes for the loyalty service, the
 * scanner and the screen brightness. Each test calls `open`, which sets up a browser or a phone,
 * creates the component and returns its field, the recorded claims and tracking events, and the
 * fakes to steer. The test then types, taps or scans as a guest would, and compares what was sent,
 * reported and shown. Claims and scans finish asynchronously, so the results are checked after
 * `settle`, `told` or a repeated check.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject } from 'rxjs';
import { facadeWith } from '../../../core/facade/facade-fixture';
import { BarcodeScanner } from '../../../core/native/barcode-scanner.adapter';
import { ScreenBrightness } from '../../../core/native/screen-brightness.adapter';
import { SeoService } from '../../../core/shell/seo.service';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { GenericTrackingEvent } from '../../../core/state/event.models';
import { screenOf } from '../../../core/util/screen-fixture';
import { PunchhApiService } from '../../../punchh/punchh-api.service';
import { MParticleService } from '../../analytics/mparticle.service';
import { changeSettings } from '../../settings/environment';
import { CustomScanReceiptComponent } from './custom-scan-receipt.component';

const RECEIPT = '4021006381025';

/**
 * `answer` is what both claim methods return, or throw if it is an `Error`. `phone` names the
 * platform, and an empty name means a browser. `scanned` is the scanner's result. The setting and
 * the providers must be in place before the component is created, because it reads them in its
 * field initializers.
 */
function open(page: 'submit-receipt' | 'submit-code', { answer = {} as unknown, phone = '', scanned = '' } = {}) {
  changeSettings({ isMobileApp: !!phone });
  const claims: unknown[] = [];
  const claim = async (body: unknown) => {
    claims.push(body);
    if (answer instanceof Error) throw answer;
    return answer;
  };
  const reports: GenericTrackingEvent[] = [];
  // Starts as not ready, so that a test can check the waiting state before it emits `true`.
  const isReady = new BehaviorSubject(false);
  const scanner = { isReady, requestCamera: vi.fn(async () => true), scan: async () => scanned };
  const brightness = { read: vi.fn(async () => 0.4), set: vi.fn(async () => undefined) };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: Router, useValue: { url: `/rewards/${page}` } },
      { provide: ActivatedRoute, useValue: {} },
      { provide: SeoService, useValue: { addSeoData: () => undefined } },
      { provide: Platform, useValue: { is: (name: string) => name === phone } },
      { provide: PunchhApiService, useValue: { submitBarcodePunchh: claim, submitAppCodePunchh: claim } },
      { provide: EventStateActions, useValue: { genericEvent: (event: GenericTrackingEvent) => reports.push(event) } },
      { provide: MParticleService, useValue: { logMParticleEvent: () => undefined } },
      { provide: BarcodeScanner, useValue: scanner },
      { provide: ScreenBrightness, useValue: brightness },
    ],
  });
  const facade = facadeWith({}, { isMobileApp: !!phone });
  const fixture = TestBed.createComponent(CustomScanReceiptComponent);
  const screen = screenOf(fixture);
  // Ionic's outlet calls this hook in the app; `createComponent` alone doesn't.
  fixture.componentInstance.ionViewWillEnter();
  const field = () => screen.element.querySelector('input')!;
  const type = async (text: string) => {
    // Assigning `value` fires no event, so the form control learns of the text only through the
    // `input` event.
    field().value = text;
    field().dispatchEvent(new Event('input'));
    await screen.settle();
  };
  const told = async () => {
    await vi.waitFor(() => expect(facade.alerts()).toHaveLength(1));
    const { title, description } = facade.alerts()[0]!;
    return [title, ...description!];
  };
  return {
    ...facade,
    ...screen,
    page: fixture.componentInstance,
    claims,
    reports,
    isReady,
    scanner,
    brightness,
    field,
    type,
    told,
  };
}

/**
 * Has its reasons under `error.errors`, and is an `Error`, so that `claim` throws it instead of
 * returning it.
 */
const refused = (errors: object) => Object.assign(new Error('No.'), { error: { errors } });

describe('CustomScanReceiptComponent', () => {
  // The settings outlive a test, so a phone's value must not reach the next one.
  afterEach(() => changeSettings({ isMobileApp: false }));

  it('accepts only 13 digits, and clears the field after a success', async () => {
    const app = open('submit-receipt', { answer: { points_earned: 25 } });
    await app.type('12a34');
    expect(app.field().value).toBe('1234');
    expect(app.text()).toContain('Barcode number must be exactly 13 digits.');
    expect(app.control('Submit').ariaDisabled).toBe('true');

    await app.type(RECEIPT);
    await app.tap('Submit');
    // A second tap must not claim the receipt again: `claims` holds a single body below.
    await app.tap('Submit');
    expect((await app.told())[0]).toBe('Success! 25 Zivar will be added to your account balance within 24 hours');
    expect(app.claims).toEqual([{ bar_code: RECEIPT, location_id: null, latitude: null, longitude: null }]);
    expect(app.field().value).toBe('');
    // The field was already cleared by the claim. Text typed since then must survive closing the
    // alert.
    await app.type('402');
    app.answer(true);
    await app.settle();
    expect(app.field().value).toBe('402');
    expect(app.reports).toMatchObject([{ event: 'receipt_submit', label: '25', params: { points_earned: 25 } }]);
  });

  // Each row gives the page, the errors of the refusal, and the title and lines of the alert. The
  // two `base` errors are joined to one line, while the two `code` errors stay separate.
  it.each([
    ['submit-receipt', { base: ['Too old. ', 'Sorry.'] }, "Sorry Something's Wrong", 'Too old. Sorry.'],
    ['submit-code', { code: ['Used.', 'Once only.'] }, "Shoot... That didn't work", 'Used.', 'Once only.'],
  ] as const)('%s: shows the loyalty program’s reason for a refusal', async (page, errors, ...words) => {
    const app = open(page, { answer: refused(errors) });
    await app.type(RECEIPT);
    await app.tap(/Submit|Unlock/);
    expect(await app.told()).toEqual(words);
    expect(app.field().value).toBe('');
    expect(app.reports).toMatchObject([{ action: 'failure' }]);
  });

  it('scans a receipt on Android when the scanner is ready, but never submits it', async () => {
    // One digit more than allowed, so the scanned code fills the field but brings up the length
    // message.
    const app = open('submit-receipt', { phone: 'android', scanned: RECEIPT + '0' });
    await app.settle();
    expect(app.control<HTMLButtonElement>('Barcode Initializing').disabled).toBe(true);
    app.isReady.next(true);
    await app.settle();
    await app.tap('Scan Receipt');
    await vi.waitFor(async () => {
      await app.settle();
      expect(app.text()).toContain('Barcode number must be exactly 13 digits.');
    });
    expect(app.claims).toEqual([]);
  });

  it('reports a refused camera, and leaves the brightness unchanged', async () => {
    const app = open('submit-receipt', { phone: 'ios', scanned: RECEIPT });
    app.scanner.requestCamera.mockResolvedValue(false);
    await app.settle();
    await app.tap('Scan Receipt');
    expect((await app.told())[0]).toBe('Permission denied');
    expect(app.field().value).toBe('');
    app.page.ionViewWillLeave();
    // The single call sets 0.4, the value that was read before, so the page has made no change of
    // its own.
    expect(app.brightness.set.mock.calls).toEqual([[0.4]]);
  });

  it('offers no scan in a browser', async () => {
    const app = open('submit-receipt');
    await app.settle();
    expect(() => app.control(/Scan Receipt|Initializing/)).toThrow();
  });
});
