/*
 * Shows the sign-up form in the shared sign-in frame, switched to its sign-up variant. The form
 * appears only when the base class allows it and Cognito is configured, while the footer doesn't
 * depend on either condition. All behavior comes from the base class.
 */
import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AuthPageBase } from '../../core/account/auth-page.base';
import { CustomFooterComponent } from '../shell/custom-footer.component';
import { CustomSignUpComponent } from './custom-sign-up.component';
import { SignInFrameComponent } from './sign-in-frame.component';

@Component({
  selector: 'app-custom-sign-up-page',
  template: `
    <ion-content>
      @if (showForm() && environment.cognito) {
        <app-sign-in-frame [isForSignUp]="true"><app-custom-sign-up /></app-sign-in-frame>
      }
      <app-custom-footer />
    </ion-content>
  `,
  imports: [CustomFooterComponent, CustomSignUpComponent, SignInFrameComponent, IonContent],
})
export class CustomSignUpPageComponent extends AuthPageBase {}
