import { NgModule } from '@angular/core';
import { SharedFormsModule } from './shared-forms.module';

/** Imports for a feature with its own pages. */
@NgModule({ exports: [SharedFormsModule] })
export class SharedPagesModule {}
