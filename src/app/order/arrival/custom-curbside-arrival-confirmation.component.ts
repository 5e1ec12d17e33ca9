import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { SeoService } from '../../../core/shell/seo.service';

/** Whoever opens the link of the arrival e-mail is there: the page tells the restaurant, and then the guest. */
@Component({ selector: 'app-custom-curbside-arrival-confirmation', template: '<ion-content />', imports: [IonContent] })
export class CustomCurbsideArrivalConfirmationComponent {
  private readonly seo = inject(SeoService);
  private readonly route = inject(ActivatedRoute);

  ionViewWillEnter(): void {
    this.seo.addSeoData(this.route);
  }
}
