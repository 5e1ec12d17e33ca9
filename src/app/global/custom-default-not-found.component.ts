import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { StaticPageBase } from '../../core/shell/static-page.base';
import { Environment } from '../settings/environment';
import { CustomFooterComponent } from '../shell/custom-footer.component';

@Component({
  selector: 'app-custom-default-not-found',
  templateUrl: './custom-default-not-found.component.html',
  styleUrl: './custom-default-not-found.component.css',
  imports: [CustomFooterComponent, IonContent, RouterLink, TranslatePipe],
})
export class CustomDefaultNotFoundComponent extends StaticPageBase {
  constructor() {
    super();
    const title = `Page Not Found | ${Environment.vendorName}`;
    // The page view is reported later, when the page is entered.
    this.seo.setCustomMetaData({ title, description: '', keywords: '', robots: '' }, false);
  }
}
