import { AfterViewInit, Directive, viewChild } from '@angular/core';
import { modalCloser } from '../../core/shell/modal-closer';
import { SCAN_ERROR, ScanResult, WebScanner } from './web-scanner';

/**
 * Behaviour of the dialog that reads a barcode in a browser. Closes with the number, with `SCAN_ERROR` and a reason, or
 * with `undefined` if the guest closes it.
 */
@Directive()
export abstract class PunchhScanModalBase implements AfterViewInit {
  protected readonly webScanner = viewChild.required<WebScanner>('webScanner');
  private readonly close = modalCloser();

  async ngAfterViewInit(): Promise<void> {
    try {
      await this.webScanner().start();
    } catch (reason) {
      await this.close(SCAN_ERROR + (reason instanceof Error ? reason.message : reason));
    }
  }

  onValueChanges({ codeResult }: ScanResult): Promise<void> {
    return this.dismissModal(codeResult.code);
  }

  dismissModal(value?: string): Promise<void> {
    this.webScanner().stop();
    return this.close(value || undefined);
  }
}
