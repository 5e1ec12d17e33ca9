import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';

/** What the member has earned and used, and what ends soon. */
@Component({ selector: 'app-custom-reward-history', template: '<ion-content />', imports: [IonContent] })
export class CustomRewardHistoryComponent {}
