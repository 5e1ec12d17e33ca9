import { Injectable } from '@angular/core';
import { KioskHub } from '../native/kiosk-hub.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { Logger } from '../util/logger.service';

type Print = [method: 'PrintHtml' | 'Print', printer: string, text: string];

const RECEIPT_PRINTER = 'Posiflex7600';

/** Prints through the kiosk's hardware hub, in the background. Failures are only logged. */
@Injectable({ providedIn: 'root' })
export class HimService {
  private readonly logger = new Logger('HimService');

  executePrint(html: string): Promise<void> {
    return this.print([['PrintHtml', RECEIPT_PRINTER, html]]);
  }

  /** Tests all printers when the kiosk starts. */
  testConnect(): Promise<void> {
    return this.print([
      ['PrintHtml', RECEIPT_PRINTER, '<p>This is a test for psiflex7600</p>'],
      ['Print', RECEIPT_PRINTER, 'This is a test for psiflex7600'],
      ['PrintHtml', 'Posiflex9000', '<p>This is a test for psiflex9000</p>'],
    ]);
  }

  private async print(prints: Print[]): Promise<void> {
    if (!CoreEnvironment.isKiosk || !CoreEnvironment.supportsHIM) return;
    try {
      const hub = await KioskHub.connect();
      this.logger.log('The printers are connected');
      for (const print of prints) {
        await hub.invoke(...print).then(
          (answer) => this.logger.log('The page is printed', answer),
          (failure) => this.logger.error('The page could not be printed', failure),
        );
      }
      await hub.close();
    } catch (failure) {
      this.logger.error('The printers could not be reached', failure);
    }
  }
}
