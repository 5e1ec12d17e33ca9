import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AuthPageBase } from '../../core/account/auth-page.base';
import { CustomFooterComponent } from '../shell/custom-footer.component';
import { CustomSignInComponent } from './custom-sign-in.component';
import { DoorComponent } from './door.component';

/** The page around the sign-in form. Who is signed in already may stay: another member may want to sign in. */
@Component({
  selector: 'app-custom-sign-in-page',
  template: `
    <ion-content>
      @if (showForm()) {
        <app-door><app-custom-sign-in /></app-door>
      }
      <app-custom-footer />
    </ion-content>
  `,
  imports: [CustomFooterComponent, CustomSignInComponent, DoorComponent, IonContent],
})
export class CustomSignInPageComponent extends AuthPageBase {
  override ionViewWillEnter(): void {
    const offer = this.route.snapshot.paramMap.get('offerID');
    // One part of the address, or a link could lead to another page, with parameters of its own.
    if (offer) this.wayBack.remember(`/rewards/${encodeURIComponent(offer)}`);
    this.openForm();
  }

  /** Who comes back from the page for a forgotten password finds what she has typed. After a sign-in the form empties itself. */
  override ionViewDidLeave(): void {
    // Nothing.
  }
}
