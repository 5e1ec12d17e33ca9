import { Component } from '@angular/core';
import { CognitoForgotPasswordConfirmationBase } from './cognito-forgot-password-confirmation.base';

/** What opens for a brand that has no dialog of its own for the new password. It has no markup. */
@Component({ selector: 'cognito-forgot-password-confirmation', template: '' })
export class CognitoForgotPasswordConfirmationComponent extends CognitoForgotPasswordConfirmationBase {}
