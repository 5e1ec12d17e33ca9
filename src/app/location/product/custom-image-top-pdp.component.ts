import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { ProductDetailBase } from '../../../core/product/product-detail.base';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { PricePipe } from '../../../core/util/price.pipe';
import { CustomNutritionalInfoComponent } from '../../shared/custom-nutritional-info.component';
import { wideWindow } from '../../shared/wide-window';
import { CustomPdpFormSwitchComponent } from './custom-pdp-form-switch.component';
import { PdpBarComponent } from './pdp-bar.component';
import { calories } from './product-facts';
import { SpecialInstructionsComponent } from './special-instructions.component';

/** A product page with text and picture at its top, and special instructions. */
@Component({
  selector: 'app-custom-image-top-pdp',
  templateUrl: './custom-image-top-pdp.component.html',
  styleUrl: './custom-image-top-pdp.component.css',
  imports: [
    PricePipe,
    CustomNutritionalInfoComponent,
    CustomPdpFormSwitchComponent,
    PdpBarComponent,
    RouterLink,
    SpecialInstructionsComponent,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomImageTopPdpComponent extends ProductDetailBase {
  protected readonly calories = calories;
  protected readonly isWide = wideWindow();
}
