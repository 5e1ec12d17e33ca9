import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { SeoService } from '../../../core/shell/seo.service';

/** The home of the app: what the member has ordered and kept, ready to be ordered again. */
@Component({ selector: 'app-custom-recent', template: '<ion-content />', imports: [IonContent] })
export class CustomRecentComponent {
  private readonly seo = inject(SeoService);
  private readonly route = inject(ActivatedRoute);

  ionViewWillEnter(): void {
    this.seo.addSeoData(this.route);
  }
}
