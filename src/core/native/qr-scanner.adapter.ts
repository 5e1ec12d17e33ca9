import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

interface QrScannerPlugin {
  prepare(): Promise<unknown>;
  show(): Promise<unknown>;
  useBackCamera(): Promise<unknown>;
}

const plugin = registerPlugin<QrScannerPlugin>('QRScanner');

/** The phone's camera for QR codes, shown behind the page. */
@Injectable({ providedIn: 'root' })
export class QrScanner {
  /** Selects the back camera if `show` fails. */
  async open(): Promise<void> {
    await plugin.prepare();
    await plugin.show().catch(() => plugin.useBackCamera());
  }
}
