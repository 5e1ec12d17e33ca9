import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AuthPageBase } from '../../core/account/auth-page.base';
import { CustomFooterComponent } from '../shell/custom-footer.component';
import { CustomSignInComponent } from './custom-sign-in.component';
import { SignInFrameComponent } from './sign-in-frame.component';

/** The page with the sign-in form. Also open to members, because another member may want to sign in. */
@Component({
  selector: 'app-custom-sign-in-page',
  template: `
    <ion-content>
      @if (showForm()) {
        <app-sign-in-frame><app-custom-sign-in /></app-sign-in-frame>
      }
      <app-custom-footer />
    </ion-content>
  `,
  imports: [CustomFooterComponent, CustomSignInComponent, SignInFrameComponent, IonContent],
})
export class CustomSignInPageComponent extends AuthPageBase {
  override ionViewWillEnter(): void {
    const offer = this.route.snapshot.paramMap.get('offerID');
    // Encode the offer, otherwise a link could open another page with its own parameters.
    if (offer) this.wayBack.remember(`/rewards/${encodeURIComponent(offer)}`);
    this.openForm();
  }

  /**
   * Keeps the e-mail address, for example for a guest who returns from the page for a forgotten password. The form
   * clears itself after a sign-in.
   */
  override ionViewDidLeave(): void {
    // Keep the form.
  }
}
