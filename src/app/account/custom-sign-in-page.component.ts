import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AuthPageBase } from '../../core/account/auth-page.base';
import { CustomFooterComponent } from '../shell/custom-footer.component';
import { CustomSignInComponent } from './custom-sign-in.component';
import { DoorComponent } from './door.component';

/** The page around the sign-in form. Another member may sign in here too, so that nobody is sent away. */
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

  /** Who only looks up her password or joins after all finds her address again: the form empties itself after a sign-in. */
  override ionViewDidLeave(): void {
    // Nothing.
  }
}
