import { CommonModule } from '@angular/common';
import { NgModule } from '@angular/core';
import { FormsModule, ReactiveFormsModule } from '@angular/forms';
import { RouterLink, RouterLinkActive } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from './busy.directive';
import { FormErrorComponent } from './form-error.component';
import { SvgIconComponent } from './svg-icon.component';

const SHARED = [
  CommonModule,
  RouterLink,
  RouterLinkActive,
  FormsModule,
  ReactiveFormsModule,
  TranslatePipe,
  BusyDirective,
  FormErrorComponent,
  SvgIconComponent,
];

/**
 * The core's components for features that are still declared in a module. Standalone pages import each component
 * themselves, also Ionic's. The module has no services, because all features share the application's own.
 */
@NgModule({ imports: SHARED, exports: SHARED })
export class SharedComponentsModule {}
