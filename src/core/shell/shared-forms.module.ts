import { NgModule } from '@angular/core';
import { SharedComponentsModule } from './shared-components.module';

/** What a feature with forms needs. */
@NgModule({ exports: [SharedComponentsModule] })
export class SharedFormsModule {}
