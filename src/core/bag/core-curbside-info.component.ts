import { Component } from '@angular/core';
import { CurbsideInfoBase } from './curbside-info.base';

/** Placeholder for brands without a form of their own. It is empty, because brands draw the fields. */
@Component({ selector: 'app-curbside-info', template: '' })
export class CoreCurbsideInfoComponent extends CurbsideInfoBase {}
