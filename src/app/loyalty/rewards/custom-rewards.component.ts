import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';

/** What the member has, what it buys, and her offers. */
@Component({ selector: 'app-custom-rewards', template: '<ion-content />', imports: [IonContent] })
export class CustomRewardsComponent {}
