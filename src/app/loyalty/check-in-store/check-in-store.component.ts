import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';

/** The code that the till scans: the member's own, or that of a reward. */
@Component({ selector: 'app-check-in-store', template: '<ion-content />', imports: [IonContent] })
export class CheckInStoreComponent {}
