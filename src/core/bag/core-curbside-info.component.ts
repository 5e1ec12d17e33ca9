import { Component } from '@angular/core';
import { CurbsideInfoBase } from './curbside-info.base';

/** Used by brands without their own form for the car's details. It has no markup. */
@Component({ selector: 'app-curbside-info', template: '' })
export class CoreCurbsideInfoComponent extends CurbsideInfoBase {}
