import { NgModule } from '@angular/core';
import { SharedFormsModule } from './shared-forms.module';

/** What a feature with pages of its own needs. */
@NgModule({ exports: [SharedFormsModule] })
export class SharedPagesModule {}
