/*
 * Runs a bare subclass of the scan page base against fakes and checks four things: sending a
 * receipt, scanning in a browser, a browser that can't scan, and the screen brightness. `open`
 * builds the page with a fake API and fake brightness, and hands back the mocks so that a test can
 * inspect their calls. `browserThatReads` replaces browser globals, and the tests call it before
 * `open` so that the fakes are there before the page exists.
 */
import { Component, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeWith, restaurant } from '../core/facade/facade-fixture';
import { ScreenBrightness } from '../core/native/screen-brightness.adapter';
import { modalCloser } from '../core/shell/modal-closer';
import { PunchhApiService } from './punchh-api.service';
import { ScanReceiptPageBase } from './scan-receipt-page.base';

@Component({ template: '' })
class ReceiptPage extends ScanReceiptPageBase {}

@Component({ template: '<button (click)="close(place)">Main Street</button>' })
class Finder {
  readonly close = modalCloser();
  readonly place = restaurant(101, { extref: 'S-7', latitude: 39.7, longitude: -84.1 });
  /**
   * The template reads none of these inputs. They are declared so that an opener can set them,
   * because Angular's `setInput` reports an error for an input that a component doesn't declare.
   */
  readonly inModalView = input(false);
  readonly showTabs = input(true);
  readonly showSubtabs = input(true);
  readonly modalMessage = input<string>();
}

const dialog = () => document.querySelector<HTMLElement>('ion-modal');
/**
 * The modal opens asynchronously, so this polls until the element exists inside it. The second
 * query relies on that wait: without it, the `!` could hide a null.
 */
const inDialog = async <T extends HTMLElement>(selector: string) => {
  await vi.waitFor(() => expect(dialog()?.querySelector(selector)).toBeTruthy());
  return dialog()!.querySelector<T>(selector)!;
};

/**
 * `settings` is spread last, so a test can override a default, as `{ isMobileApp: true }` does.
 * The providers must be configured before the component is created, because the testing module is
 * fixed from then on.
 */
function open(settings: object = {}) {
  const submitBarcodePunchh = vi.fn(async () => ({ points_earned: 25 }));
  const brightness = { read: vi.fn(async () => 0.4), set: vi.fn(async () => undefined) };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      { provide: PunchhApiService, useValue: { submitBarcodePunchh } },
      { provide: ScreenBrightness, useValue: brightness },
    ],
  });
  const facade = facadeWith({}, { isMobileApp: false, supportsBarcodeScanning: true, ...settings });
  const page = TestBed.createComponent(ReceiptPage).componentInstance;
  return { ...facade, page, submitBarcodePunchh, brightness };
}

/** A browser with a camera. Without `codes` it can't read barcodes. */
function browserThatReads(codes?: string[]) {
  const stop = vi.fn();
  const camera = { getTracks: () => [{ stop }] };
  vi.stubGlobal('navigator', { ...navigator, mediaDevices: { getUserMedia: async () => camera } });
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue();
  // Each call takes one code off the front of the list, and an empty one counts as nothing found.
  // With `['', '4021006381025']` the first call gives `[]` and the second gives `[{ rawValue:
  // '4021006381025' }]`. A used-up list also gives `[]`.
  const detect = async () => [codes!.shift()].filter(Boolean).map((rawValue) => ({ rawValue }));
  // Without `codes` the global becomes undefined, so `detect` is never reached and its `codes!`
  // holds.
  vi.stubGlobal(
    'BarcodeDetector',
    codes &&
      class {
        detect = detect;
      },
  );
  return { stop };
}

describe('ScanReceiptPageBase', () => {
  afterEach(() => {
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
  });

  it('asks for the restaurant of the purchase, and sends the receipt with it', async () => {
    const { page, submitBarcodePunchh, alerts } = open();
    page.receiptForm.controls.barcodeNumber.setValue('4021');
    page.submitBarcode();
    expect(submitBarcodePunchh).not.toHaveBeenCalled();

    // The finder is passed as an async function that returns the component class. Clicking its
    // button closes the dialog with `place`, and the submission goes on from there.
    page.submitBarcode({ finder: async () => Finder });
    (await inDialog('button')).click();
    await vi.waitFor(() =>
      expect(alerts()).toMatchObject([{ title: 'Success!', description: ['You earned 25 points!'] }]),
    );
    // The restaurant's `extref` is sent as `location_id`, and its numeric coordinates as strings:
    // 39.7 becomes '39.7'.
    const place = { location_id: 'S-7', latitude: '39.7', longitude: '-84.1' };
    // Comparing the whole list of calls also proves that the first attempt, made without a finder,
    // sent nothing later on.
    expect(submitBarcodePunchh.mock.calls).toEqual([[{ bar_code: '4021', ...place }]]);
  });

  it('reads a barcode in the browser, and turns the camera off', async () => {
    const { stop } = browserThatReads(['', '4021006381025']);
    const { page } = open();
    await page.scanBarcode();
    expect(page.receiptForm.value.barcodeNumber).toBe('4021006381025');
    expect(stop).toHaveBeenCalled();
  });

  it('says that a browser can’t scan', async () => {
    browserThatReads();
    const { page, alerts, submitBarcodePunchh } = open();
    await page.scanBarcode();
    expect(page.scannerNotSupported()).toBe(true);
    expect(alerts()).toHaveLength(1);
    expect(submitBarcodePunchh).not.toHaveBeenCalled();
  });

  it('makes the screen bright while it is shown', async () => {
    const { page, brightness } = open({ isMobileApp: true });
    page.ionViewWillEnter();
    // The old brightness is read asynchronously, so the change to 1 has to be awaited before
    // leaving.
    await vi.waitFor(() => expect(brightness.set.mock.calls).toEqual([[1]]));
    page.ionViewWillLeave();
    // Leaving restores the 0.4 that `read` returned. Nothing is awaited here, so
    // `ionViewWillLeave` must call `set` synchronously.
    expect(brightness.set.mock.calls).toEqual([[1], [0.4]]);
  });
});
