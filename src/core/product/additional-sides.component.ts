import { Component } from '@angular/core';
import { AdditionalSidesModalBase } from './additional-sides-modal.base';

/** Placeholder without a template. Brands have their own screen for nested options. */
@Component({ selector: 'app-additional-sides', template: '' })
export class AdditionalSidesComponent extends AdditionalSidesModalBase {}
