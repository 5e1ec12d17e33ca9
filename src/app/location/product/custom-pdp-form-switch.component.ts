/*
 * Gives its template the two forms for a product's options, the accordion and the default one, and
 * the value to tell them apart.
 */
import { Component, input } from '@angular/core';
import { PdpFormType } from '../../../core/product/pdp';
import type { ProductDetailBase } from '../../../core/product/product-detail.base';
import { CustomPdpFormAccordionComponent } from './custom-pdp-form-accordion.component';
import { CustomPdpFormDefaultComponent } from './custom-pdp-form-default.component';

/** The options of a product, in the form that its metadata names. */
@Component({
  selector: 'app-custom-pdp-form-switch',
  templateUrl: './custom-pdp-form-switch.component.html',
  imports: [CustomPdpFormAccordionComponent, CustomPdpFormDefaultComponent],
})
export class CustomPdpFormSwitchComponent {
  /**
   * Takes the page as an object of signals, so the tests can pass a plain object of functions.
   */
  readonly layout = input.required<ProductDetailBase>();
  /**
   * A member, because templates can't see imported names.
   */
  protected readonly accordion = PdpFormType.ACCORDION;
}
