import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';

/** The page around the form that asks for a reset code. */
@Component({ selector: 'app-custom-forgot-password-page', template: '<ion-content />', imports: [IonContent] })
export class CustomForgotPasswordPageComponent {}
