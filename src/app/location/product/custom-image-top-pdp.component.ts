import { CurrencyPipe } from '@angular/common';
import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { ProductDetailBase } from '../../../core/product/product-detail.base';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { Environment } from '../../settings/environment';
import { CustomNutritionalInfoComponent } from '../../shared/custom-nutritional-info.component';
import { CustomQuantitySelectorComponent } from '../../shared/custom-quantity-selector.component';
import { CustomPdpFormSwitchComponent } from './custom-pdp-form-switch.component';
import { PdpBarComponent } from './pdp-bar.component';
import { calories, spokenTotal } from './product-facts';
import { SpecialInstructionsComponent } from './special-instructions.component';
import { ToldChangeComponent } from './told-change.component';

/** A product page with a band of text and picture at its top, and a word to the kitchen. */
@Component({
  selector: 'app-custom-image-top-pdp',
  templateUrl: './custom-image-top-pdp.component.html',
  styleUrl: './custom-image-top-pdp.component.css',
  imports: [
    CurrencyPipe,
    CustomNutritionalInfoComponent,
    CustomPdpFormSwitchComponent,
    CustomQuantitySelectorComponent,
    PdpBarComponent,
    RouterLink,
    SpecialInstructionsComponent,
    SvgIconComponent,
    ToldChangeComponent,
    TranslatePipe,
  ],
})
export class CustomImageTopPdpComponent extends ProductDetailBase {
  protected readonly hasBackLink = !Environment.isMobileApp && !Environment.isKiosk;
  protected readonly calories = calories;
  protected readonly spokenTotal = spokenTotal;
}
