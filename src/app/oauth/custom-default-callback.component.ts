import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';

/** The landing of an outside sign-in. */
@Component({ selector: 'app-custom-default-callback', template: '<ion-content />', imports: [IonContent] })
export class CustomDefaultCallbackComponent {}
