import { Directive, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { CoreEnvironment } from '../settings/core-environment';
import { SeoService } from './seo.service';

/** A page whose title and meta data come from the route. */
@Directive()
export abstract class StaticPageBase {
  readonly environment = CoreEnvironment;

  protected readonly seo = inject(SeoService);
  protected readonly route = inject(ActivatedRoute);

  ionViewWillEnter(): void {
    this.seo.addSeoData(this.route);
  }
}
