/*
 * Joins the camera to the inherited dialog logic: a scan closes the dialog with the number, and
 * Cancel closes it with undefined.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { PunchhScanModalBase } from './punchh-scan-modal.base';
import { WebScannerComponent } from './web-scanner.component';

/**
 * The base class finds the scanner by its template name, webScanner.
 */
@Component({
  selector: 'app-punchh-scan-modal',
  template: `
    <section class="panel stack">
      <app-web-scanner #webScanner (valueChanges)="onValueChanges($event)" />
      <button type="button" class="btn btn--secondary" (click)="dismissModal()">Cancel</button>
    </section>
  `,
  imports: [WebScannerComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PunchhScanModalComponent extends PunchhScanModalBase {}
