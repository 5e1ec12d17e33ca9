import { Component } from '@angular/core';
import { MenuDisclaimersBase } from '../../core/menu/menu-disclaimers.base';
import { CmsDataDirective } from '../../core/shell/cms-data.directive';
import { CompanyPages } from '../settings/company-pages';
import { Environment } from '../settings/environment';

/** Notes about ingredients, in which the word "here" links to the brand's nutrition table. */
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
  private readonly tenant = Environment.apiClientId ?? '';
  readonly nutritionalLinks: Record<string, string> = { [this.tenant]: CompanyPages.nutrition };

  protected override readonly disclaimerLinkReplacements = [
    { token: 'here', replacementValue: this.nutritionalLinks[this.tenant], altText: 'here' },
  ];
}
