import { Component, ElementRef, afterNextRender, viewChild } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { ProductDetailBase } from '../../../core/product/product-detail.base';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { PricePipe } from '../../../core/util/price.pipe';
import { CustomNutritionalInfoComponent } from '../../shared/custom-nutritional-info.component';
import { FoodTileComponent } from '../../shared/food-tile.component';
import { wideWindow } from '../../shared/wide-window';
import { CustomPdpFormSwitchComponent } from './custom-pdp-form-switch.component';
import { PdpBarComponent } from './pdp-bar.component';

/** Height at the top of the screen where the picture doesn't count as visible, in pixels. */
const HEADER_TOP = 70;

/** A product page with its picture on the left, and symbols for flavour and roast. */
@Component({
  selector: 'app-custom-image-left-pdp',
  templateUrl: './custom-image-left-pdp.component.html',
  styleUrls: ['./pdp-layout.css', './custom-image-left-pdp.component.css'],
  imports: [
    PricePipe,
    CustomNutritionalInfoComponent,
    CustomPdpFormSwitchComponent,
    FoodTileComponent,
    PdpBarComponent,
    RouterLink,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomImageLeftPdpComponent extends ProductDetailBase {
  protected readonly isWide = wideWindow();
  private readonly photo = viewChild.required('photo', { read: ElementRef });

  constructor() {
    super();
    afterNextRender(() => this.scrollCheck());
  }

  /**
   * Hides the description when the picture has left the screen, because the header stays there and would cover the
   * options.
   */
  private scrollCheck(): void {
    const observer = new IntersectionObserver(([photo]) => this.showDescription.set(photo.isIntersecting), {
      rootMargin: `-${HEADER_TOP}px 0px 0px`,
    });
    observer.observe(this.photo().nativeElement as Element);
    this.destroyRef.onDestroy(() => observer.disconnect());
  }
}
