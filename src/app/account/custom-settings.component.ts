import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';

/** What a member can see and change of her account. */
@Component({ selector: 'app-custom-settings', template: '<ion-content />', imports: [IonContent] })
export class CustomSettingsComponent {}
