import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';

/** Zivar for a receipt, and offers for a promotion code. */
@Component({ selector: 'app-custom-scan-receipt', template: '<ion-content />', imports: [IonContent] })
export class CustomScanReceiptComponent {}
