/*
 * Prepares the data of the loyalty program's page: the sign-in state, the links to outside pages
 * and the route for starting an order. The route is worked out anew at each visit, and leads to
 * /location until a restaurant has been read.
 */
import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { firstValueFrom } from 'rxjs';
import { SeoService } from '../../../core/shell/seo.service';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { CompanyPages } from '../../settings/company-pages';
import { Environment } from '../../settings/environment';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { PageBandComponent } from '../page-band.component';

@Component({
  selector: 'app-program-details',
  templateUrl: './program-details.component.html',
  styleUrl: './program-details.component.css',
  imports: [CustomFooterComponent, IonContent, PageBandComponent, RouterLink, SvgIconComponent],
})
export class ProgramDetailsComponent {
  private readonly selectors = inject(AppStateSelectors);
  private readonly seo = inject(SeoService);
  private readonly route = inject(ActivatedRoute);

  protected readonly authentication = toSignal(this.selectors.authentication);
  /** The route of the selected restaurant's menu, or of the finder. */
  protected readonly startOrder = signal(['/location']);
  /** External pages, which a kiosk can't open. */
  protected readonly outsidePages = Environment.isKiosk
    ? []
    : [
        { label: 'Terms & Conditions', address: CompanyPages.rewardsTerms },
        { label: 'FAQs', address: CompanyPages.rewards },
      ];

  /**
   * Ionic can keep a page alive after the member leaves it, so this work belongs in the enter
   * hook, which runs again on return, and not in the constructor.
   */
  async ionViewWillEnter(): Promise<void> {
    this.seo.addSeoData(this.route);
    // Takes a single value, so a restaurant selected later counts only from the next visit.
    const restaurant = await firstValueFrom(this.selectors.selectedLocation);
    // A slug of "main-street" gives /location/main-street/menu/featured. Without one, the route is
    // reset, because an earlier visit may have set a menu.
    this.startOrder.set(restaurant?.slug ? ['/location', restaurant.slug, 'menu', 'featured'] : ['/location']);
  }
}
