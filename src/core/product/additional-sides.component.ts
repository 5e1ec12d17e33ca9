import { Component } from '@angular/core';
import { AdditionalSidesModalBase } from './additional-sides-modal.base';

/** Draws nothing: it stands for the screen that a brand has for nested options. */
@Component({ selector: 'app-additional-sides', template: '' })
export class AdditionalSidesComponent extends AdditionalSidesModalBase {}
