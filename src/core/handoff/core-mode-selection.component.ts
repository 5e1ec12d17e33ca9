import { Component } from '@angular/core';
import { ModeSelectionBase } from './mode-selection.base';

/** Stands in where a brand names no screen for the question. It draws nothing, for the choices are drawn by brands. */
@Component({ selector: 'app-mode-selection', template: '' })
export class CoreModeSelectionComponent extends ModeSelectionBase {}
