import { Component } from '@angular/core';
import { ModeSelectionBase } from './mode-selection.base';

/** Used if a brand has no dialog of its own. Empty, because only brands show the choices. */
@Component({ selector: 'app-mode-selection', template: '' })
export class CoreModeSelectionComponent extends ModeSelectionBase {}
