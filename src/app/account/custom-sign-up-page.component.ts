import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AuthPageBase } from '../../core/account/auth-page.base';
import { CustomFooterComponent } from '../shell/custom-footer.component';
import { CustomSignUpComponent } from './custom-sign-up.component';
import { DoorComponent } from './door.component';

@Component({
  selector: 'app-custom-sign-up-page',
  template: `
    <ion-content>
      @if (showForm() && environment.cognito) {
        <app-door [isForNewcomers]="true"><app-custom-sign-up /></app-door>
      }
      <app-custom-footer />
    </ion-content>
  `,
  imports: [CustomFooterComponent, CustomSignUpComponent, DoorComponent, IonContent],
})
export class CustomSignUpPageComponent extends AuthPageBase {}
