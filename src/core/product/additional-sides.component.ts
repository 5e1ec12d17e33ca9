import { Component } from '@angular/core';
import { AdditionalSidesModalBase } from './additional-sides-modal.base';

/** Placeholder with an empty template. Brands have their own screen. */
@Component({ selector: 'app-additional-sides', template: '' })
export class AdditionalSidesComponent extends AdditionalSidesModalBase {}
