/*
 * Shows the form for a forgotten password inside the sign-in frame, above the footer. On entering,
 * it first cleans the URL and only then lets the base class do its own work.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { StaticPageBase } from '../../core/shell/static-page.base';
import { CustomFooterComponent } from '../shell/custom-footer.component';
import { CustomForgotPasswordComponent } from './custom-forgot-password.component';
import { SignInFrameComponent } from './sign-in-frame.component';

@Component({
  selector: 'app-custom-forgot-password-page',
  template: `
    <ion-content>
      <app-sign-in-frame><app-custom-forgot-password /></app-sign-in-frame>
      <app-custom-footer />
    </ion-content>
  `,
  imports: [CustomFooterComponent, CustomForgotPasswordComponent, SignInFrameComponent, IonContent],
})
export class CustomForgotPasswordPageComponent extends StaticPageBase {
  private readonly router = inject(Router);

  /**
   * Removes the data of the e-mail's link from the URL, because the code may still be valid, and external services
   * receive each page's URL.
   */
  override async ionViewWillEnter(): Promise<void> {
    const queryParams = { email: null, code: null };
    const { route: relativeTo } = this;
    // With merge, a null value drops that parameter and leaves the others as they are. Replacing
    // the history entry keeps the Back button from returning to the URL with the code.
    await this.router.navigate([], { relativeTo, queryParams, queryParamsHandling: 'merge', replaceUrl: true });
    // Must stay after the awaited navigation, so that the base class starts with the cleaned URL.
    super.ionViewWillEnter();
  }
}
