import { NgModule } from '@angular/core';
import { SharedComponentsModule } from './shared-components.module';

/** Imports for a feature with forms. */
@NgModule({ exports: [SharedComponentsModule] })
export class SharedFormsModule {}
