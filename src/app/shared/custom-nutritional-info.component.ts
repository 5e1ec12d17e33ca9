import { Component } from '@angular/core';
import { MenuDisclaimersBase } from '../../core/menu/menu-disclaimers.base';
import { CmsDataDirective } from '../../core/shell/cms-data.directive';
import { BRANDS } from '../settings/brands.data';
import { Environment } from '../settings/environment';
import { OutsideSites } from '../settings/outside-sites';

/** What the food is made of, as far as the restaurant tells, with the way to the brand's table of it. */
@Component({
  selector: 'app-custom-nutritional-info',
  template: `
    @if (disclaimer(); as notes) {
      @for (note of notes.disclaimers; track $index) {
        <p [cmsData]="note.disclaimer"></p>
      }
    }
  `,
  styleUrl: './custom-nutritional-info.component.css',
  imports: [CmsDataDirective],
})
export class CustomNutritionalInfoComponent extends MenuDisclaimersBase {
  readonly nutritionalLinks: Record<string, string | undefined> = Object.fromEntries(
    Object.keys(BRANDS).map((tenant) => [tenant, `${OutsideSites.brand(tenant)}/nutrition.pdf`]),
  );

  protected override readonly disclaimerLinkReplacements = this.linkTo(
    this.nutritionalLinks[Environment.apiClientId ?? ''],
  );

  private linkTo(replacementValue?: string) {
    return replacementValue ? [{ token: 'here', replacementValue, altText: 'here' }] : [];
  }
}
