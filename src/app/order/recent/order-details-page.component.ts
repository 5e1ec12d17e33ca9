import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { SeoService } from '../../../core/shell/seo.service';

/** One order at an address of its own. */
@Component({ selector: 'app-order-details-page', template: '<ion-content />', imports: [IonContent] })
export class OrderDetailsPageComponent {
  private readonly seo = inject(SeoService);
  private readonly route = inject(ActivatedRoute);

  ionViewWillEnter(): void {
    this.seo.addSeoData(this.route);
  }
}
