import { Component } from '@angular/core';
import { CognitoForgotPasswordConfirmationBase } from './cognito-forgot-password-confirmation.base';

/** Used by brands without their own dialog for the new password. It has no markup. */
@Component({ selector: 'cognito-forgot-password-confirmation', template: '' })
export class CognitoForgotPasswordConfirmationComponent extends CognitoForgotPasswordConfirmationBase {}
