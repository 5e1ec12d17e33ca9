import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';

/** How the rewards program works. */
@Component({ selector: 'app-program-details', template: '<ion-content />', imports: [IonContent] })
export class ProgramDetailsComponent {}
