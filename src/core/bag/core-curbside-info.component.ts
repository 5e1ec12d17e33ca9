import { Component } from '@angular/core';
import { CurbsideInfoBase } from './curbside-info.base';

/** Stands in where a brand names no form of its own. It draws nothing, for the fields are drawn by brands. */
@Component({ selector: 'app-curbside-info', template: '' })
export class CoreCurbsideInfoComponent extends CurbsideInfoBase {}
